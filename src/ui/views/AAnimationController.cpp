/*
 * Switches a view's canvas group on or off and plays the matching sound. Show and Hide do this at
 * once and return finished tasks, so whoever awaits them goes straight on.
 */
#include "ui/views/AAnimationController.h"

#include "core/services/GetService.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "ui/sound/AudioService.h"
#include "ui/views/AUIView.h"

namespace vantor {

using namespace engine;

void AAnimationController::Describe(TypeBuilder& type) {
  type.Class<AAnimationController>("Zelkor.UI.AAnimationController")
      .Base<Component>()
      .Requires<CanvasGroup>()
      .Field("canvasGroup", &AAnimationController::canvasGroup)
      .Field("_onAppearSound", &AAnimationController::_onAppearSound)
      .Field("_onHideSound", &AAnimationController::_onHideSound);
}

// The view may wake first, so it's looked for when it's needed.
CanvasGroup& AAnimationController::Group() {
  // A group named in the data wins; otherwise the one on the same object is looked up once and
  // kept.
  if (!canvasGroup) canvasGroup = Get<CanvasGroup>();
  return *canvasGroup;
}

void AAnimationController::SetVisible(bool isVisible) { Group().SetVisible(isVisible); }

// Sound is optional: without a valid clip or a running audio service, the view still appears and
// hides, silently.
void AAnimationController::Play(const ClipId& sound) const {
  if (!sound.IsValid()) return;
  if (const auto audio = TryGetService<AudioService>()) {
    audio->PlaySfx(sound);
  }
}

Task<> AAnimationController::Show(Ref<AUIView>) {
  SetVisible(true);
  Play(_onAppearSound);
  return Task<>::From();
}

Task<> AAnimationController::Hide(Ref<AUIView>) {
  SetVisible(false);
  Play(_onHideSound);
  return Task<>::From();
}

}  // namespace vantor
