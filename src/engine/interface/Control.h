#pragma once

#include "engine/interface/Graphic.h"
#include "engine/interface/PointerEvents.h"
#include "engine/motion/Tween.h"

namespace engine {

// How a control shows that it's pressed or can't be used.
ENGINE_ENUM(ControlTransition, None, Color);

// Colours are multiplied with the graphic's own.
struct ControlLook {
  static void Describe(TypeBuilder& type);

  ControlTransition transition = ControlTransition::Color;
  Color pressedColor{0.8f, 0.8f, 0.8f, 1}, disabledColor{0.75f, 0.75f, 0.75f, 0.6f};
  float fadeDuration = 0.08f;
};

// Base of what players operate.
class Control : public Component, public IPointerDownHandler, public IPointerUpHandler {
 public:
  static void Describe(TypeBuilder& type);

  // The control's own switch. Whether it reacts depends on the canvas groups above it too.
  bool IsInteractable() const noexcept { return _interactable; }
  void SetInteractable(bool interactable);
  bool CanInteract() const;

  // What shows its state; the graphic of the same object when none is set.
  Ref<Graphic> TargetGraphic() const;
  const ControlLook& Look() const noexcept { return _look; }
  // Shows the present state. Called when something that it rests on has changed.
  void UpdateLook() { ShowState(true); }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override { UpdateLook(); }

 private:
  enum class State { Normal, Pressed, Disabled };
  void ShowState(bool fading);
  void FieldsChanged();

  bool _interactable = true;
  Ref<Graphic> _targetGraphic;
  ControlLook _look;
  bool _pressed = false;
  State _shown = State::Normal;
  Tween _fade;
};

}  // namespace engine
