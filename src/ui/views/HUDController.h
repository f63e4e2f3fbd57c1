#pragma once

#include "ui/views/AUIView.h"

namespace vantor {

class Instantiator;
class UIRoot;

// Shows and hides HUDs, each by itself.
class HUDController : public engine::Shared {
 public:
  HUDController(engine::Ref<UIRoot> uiRoot, engine::Ptr<Instantiator> instantiator);

  // On the layer above the popups, or the one below them.
  engine::Task<engine::Ref<AUIView>> LoadHUD(engine::Ptr<AAssetConfig> config, bool usePopupHudsLayer,
                                             bool isPreloading);
  // Doesn't wait for the show animation.
  engine::Task<engine::Ref<AUIView>> ShowHUDAsync(engine::Ptr<AAssetConfig> config, bool usePopupHudsLayer,
                                                  ViewTest isExpected);
  engine::Task<> HideHUDAsync(engine::Ref<AUIView> hud);

 private:
  engine::Ref<UIRoot> _uiRoot;
  engine::Ptr<Instantiator> _instantiator;
};

}  // namespace vantor
