/*
 * Raises OnHold at once when a press begins, and then again and again with shrinking pauses until
 * the release. OnPointerDown starts one routine that runs while isPressed holds; Release, called
 * when the pointer goes up or the component is disabled, stops it and sets the counter back, so
 * the next press starts slowly again.
 */
#include "ui/buttons/HoldButton.h"

#include <algorithm>

#include "engine/interface/Button.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void HoldButton::Describe(TypeBuilder& type) {
  type.Class<HoldButton>("Zelkor.UI.Components.HoldButton")
      .Base<Component>()
      .Field("button", &HoldButton::button)
      .Field("initialInterval", &HoldButton::initialInterval)
      .Field("finalInterval", &HoldButton::finalInterval)
      .Field("nbClicksToFinal", &HoldButton::nbClicksToFinal)
      .Field("easingCurve", &HoldButton::easingCurve);
}

void HoldButton::OnWake() {
  if (!button) button = Get<Button>();
}

bool HoldButton::Interactable() const { return button->IsInteractable(); }
void HoldButton::SetInteractable(bool interactable) { button->SetInteractable(interactable); }

void HoldButton::OnPointerDown(PointerEvent&) {
  isPressed = true;
  StartRoutine(&HoldButton::TriggerWhilePressed).Forget();
}

void HoldButton::Release() {
  StopAllRoutines();
  isPressed = false;
  counter = 0;
}

Task<> HoldButton::TriggerWhilePressed() {
  while (isPressed) {
    // A press on a button that can't interact isn't lost: the routine looks again each frame and
    // begins once it can.
    if (!button->CanInteract()) {
      co_await NextFrame();
      continue;
    }
    OnHold.Raise();
    const float progress = static_cast<float>(counter) / static_cast<float>(std::max(nbClicksToFinal, 1));
    // With the defaults the pauses are 1, 0.82, 0.64, 0.46, 0.28 and then 0.1 seconds. Progress is
    // clamped, so they stay at finalInterval after that, and max keeps a count of 0 from dividing
    // by zero.
    co_await Seconds(Lerp(initialInterval, finalInterval, Clamp01(easingCurve.Evaluate(Clamp01(progress)))));
    ++counter;
  }
}

}  // namespace vantor
