/*
 * Adds the types of popups, their blur and the fullscreen mask to the current type registry.
 */
#include "engine/types/Type.h"
#include "ui/popups/BlurBackgroundRenderFeature.h"
#include "ui/popups/BlurredBackground.h"
#include "ui/popups/OverlayFullscreenMaskHudView.h"
#include "ui/popups/TextPopup.h"

namespace vantor {

void RegisterUiPopupsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  // GamePopupVisual comes in through one of the headers above.
  types.Add<BlurSettings, BlurredBackground, GamePopupVisual, TextPopupView, TextPopupConfigSO>();
  types.Add<OverlayFullscreenMaskService, OverlayFullscreenMaskHudView, OverlayMaskGraphic, OverlayMaskHole>();
}

}  // namespace vantor
