/*
 * Drives two effects from events. Damage plays its feedback at the intensity that the event
 * carries. Low health just stores a target when its event comes, and OnFrame eases the alpha of
 * the canvas group towards it.
 */
#include "screens/hud/ScreenOverlays.h"

#include "engine/base/App.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void DamageOverlay::Describe(engine::TypeBuilder& type) {
  type.Class<DamageOverlay>("Zelkor.UI.Gameplay.DamageOverlay")
      .Base<Component>()
      .Field("_feedback", &DamageOverlay::_feedback)
      .Option("Required");
}

void DamageOverlay::OnDamage(const DamageOverlayEffectApplied& damage) { _feedback->Play({}, damage.intensity); }

void LowHealthOverlay::Describe(engine::TypeBuilder& type) {
  type.Class<LowHealthOverlay>("Zelkor.UI.LowHealthOverlay")
      .Base<Component>()
      .Requires<engine::CanvasGroup>()
      .Field("_smoothTime", &LowHealthOverlay::_smoothTime);
}

void LowHealthOverlay::OnWake() { _canvasGroup = Get<engine::CanvasGroup>(); }

void LowHealthOverlay::OnEnable() {
  _subscriptions.Subscribe(this, &LowHealthOverlay::OnVisibilityChanged);
  // Target, speed and alpha go back to zero together, so nothing of an earlier fade is carried on
  // when it is enabled again.
  _targetVisibility = _visibilitySpeed = 0;
  _canvasGroup->SetAlpha(0);
}

void LowHealthOverlay::OnVisibilityChanged(const LowHealthOverlayVisiblityChanged& event) {
  // The target ends up as an alpha, so 1.3 is held as 1.
  _targetVisibility = engine::Clamp01(event.visibility);
}

void LowHealthOverlay::OnFrame() {
  _canvasGroup->SetAlpha(engine::SmoothDamp(_canvasGroup->Alpha(), _targetVisibility, _visibilitySpeed, _smoothTime,
                                            engine::Time().delta));
}

}  // namespace vantor
