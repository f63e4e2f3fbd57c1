#pragma once

#include "framework/events/EventDispatcherService.h"
#include "screens/hud/GameplayHudConfig.h"
#include "ui/views/Views.h"

namespace vantor {

class CastAbilityButtonsHolder;

// Its parts follow the run by themselves.
class GameplayHud : public ZelTweenAnimatedHUDView<GameplayHudConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;

 private:
  engine::Ref<CastAbilityButtonsHolder> _castAbilityButtonHolderView;
  CachedService<EventDispatcherService> _eventDispatcherService;
};

}  // namespace vantor
