/*
 * Declares the view over a run, which shows its ability buttons when activated and fades out while
 * a page is current.
 */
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
  void OnFrame() override;

 protected:
  engine::Task<bool> Activate() override;

 private:
  engine::Ref<CastAbilityButtonsHolder> _castAbilityButtonHolderView;
  CachedService<EventDispatcherService> _eventDispatcherService;
  // What OnFrame last acted on; a fade starts only when this changes.
  bool _isCovered = false;
};

}  // namespace vantor
