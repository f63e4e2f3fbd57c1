#pragma once

#include "run/completion/EndGamePageConfig.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace vantor {

// Everybody thanks the player, and then he unpacks their present.
class FinalePopup : public GameAnimatedPopupView<FinalePopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool HasTapToClose() const override { return false; }
  engine::Task<> CloseAsync(bool output) override;
};

}  // namespace vantor
