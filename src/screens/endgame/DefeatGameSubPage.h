#pragma once

#include "screens/endgame/AEndGameSubPage.h"

namespace vantor {

class StageSequenceView;

// The train didn't make it, and the chapter begins anew.
class DefeatGameSubPage : public AEndGameSubPage {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Show() override;

 protected:
  void OnHomeButtonClicked() override;

 private:
  engine::Ref<StageSequenceView> _stageButtonHolder;
};

}  // namespace vantor
