/*
 * Loads HUDs onto one of two layers and shows or hides them with no queue and no notion of a
 * current one, so several can be up together. Loading and unloading are left to the instantiator.
 */
#include "ui/views/HUDController.h"

#include "ui/views/AAssetConfig.h"
#include "ui/views/Instantiator.h"
#include "ui/views/UIRoot.h"

namespace vantor {

using namespace engine;

HUDController::HUDController(Ref<UIRoot> uiRoot, Ptr<Instantiator> instantiator)
    : _uiRoot(std::move(uiRoot)), _instantiator(std::move(instantiator)) {}

Task<Ref<AUIView>> HUDController::LoadHUD(Ptr<AAssetConfig> config, bool usePopupHudsLayer, bool isPreloading) {
  return _instantiator->LoadView(
      std::move(config), usePopupHudsLayer ? _uiRoot->PopupHudsHolder() : _uiRoot->PageHudsHolder(), isPreloading);
}

Task<Ref<AUIView>> HUDController::ShowHUDAsync(Ptr<AAssetConfig> config, bool usePopupHudsLayer, ViewTest isExpected) {
  const Ref<AUIView> hud = co_await LoadHUD(config, usePopupHudsLayer, false);
  if (!isExpected(*hud)) {
    // One that is already shown is in use by somebody else who asked for the same key, so it
    // stays.
    if (!hud->isShown) _instantiator->UnloadView(hud);
    throw InvalidCastError("Could not cast HUD " + config->Key() + " to the expected class");
  }
  hud->Show().Forget();
  co_return hud;
}

Task<> HUDController::HideHUDAsync(Ref<AUIView> hud) {
  if (hud) co_await _instantiator->HideAndUnload(hud);
}

}  // namespace vantor
