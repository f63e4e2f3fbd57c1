/*
 * Two components that answer the pointer. Springy shrinks its object while it is pressed, lets it
 * spring back and plays its feedbacks on a click, while TextLinks looks up the link under a click
 * and raises its id.
 */
#include "app/sample/Controls.h"

#include "engine/interface/Control.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/motion/TransformTweens.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void Springy::Describe(TypeBuilder& type) {
  type.Class<Springy>("Game.Sample.Springy").Base<Component>().Field("pressedScale", &Springy::_pressedScale);
}

void Springy::ScaleTo(float scale, float seconds, Ease ease) {
  // Otherwise a quick tap would leave two tweens pulling at the same scale.
  _movement.Kill();
  _movement = TweenScale(Transform(), kOne * scale, seconds).SetEase(ease).SetUnscaled();
}

void Springy::OnPointerDown(PointerEvent&) {
  const auto control = Get<Control>();
  // An object without a Control counts as usable.
  if (!control || control->CanInteract()) ScaleTo(_pressedScale, 0.07f, Ease::OutQuad);
}
// Not tied to CanInteract, so a control that is disabled while pressed still returns to full size.
void Springy::OnPointerUp(PointerEvent&) { ScaleTo(1, 0.25f, Ease::OutBack); }

void Springy::OnPointerClick(PointerEvent&) {
  const auto control = Get<Control>();
  const auto feedbacks = Get<FeedbackPlayer>();
  if (feedbacks && (!control || control->CanInteract())) feedbacks->Play();
}

void TextLinks::Describe(TypeBuilder& type) {
  type.Class<TextLinks>("Game.Sample.TextLinks").Base<Component>().Field("onLink", &TextLinks::onLink);
}

void TextLinks::OnPointerClick(PointerEvent& event) {
  const std::string link = Get<Label>()->LinkAt(event.position, event.pressCamera.Get());
  // A tap beside the links gives an empty id and raises nothing.
  if (!link.empty()) onLink.Raise(link);
}

}  // namespace vantor
