#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace vantor {

class GameButton;
class MarketService;

// Brings back what the player has bought and can keep, such as on a new device.
class RestorePurchasesButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 private:
  void Click() { StartRoutine(&RestorePurchasesButton::Restore).Forget(); }
  engine::Task<> Restore();

  engine::Ref<GameButton> _button;
  std::string _doneText, _failedText;  // what stands on the button from then on
  CachedService<MarketService> _marketService;
};

}  // namespace vantor
