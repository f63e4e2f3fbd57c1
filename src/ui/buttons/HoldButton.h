#pragma once

#include "engine/base/Event.h"
#include "engine/interface/PointerEvents.h"
#include "engine/motion/AnimationCurve.h"

namespace engine {
class Button;
}

namespace vantor {

// Repeats its action while it is held, faster and faster.
class HoldButton : public engine::Component, public engine::IPointerDownHandler, public engine::IPointerUpHandler {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Event<void()> OnHold;

  bool Interactable() const;
  void SetInteractable(bool interactable);

  void OnWake() override;
  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent&) override { Release(); }
  void OnDisable() override { Release(); }

 private:
  engine::Task<> TriggerWhilePressed();
  void Release();

  engine::Ref<engine::Button> button;  // its own unless told
  // Seconds between two actions, at the beginning and after so many.
  float initialInterval = 1, finalInterval = 0.1f;
  int nbClicksToFinal = 5;
  engine::AnimationCurve easingCurve = engine::AnimationCurve::Linear();
  bool isPressed = false;
  int counter = 0;
};

}  // namespace vantor
