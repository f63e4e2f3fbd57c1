/*
 * Tints a control's graphic by whether it is disabled, pressed or neither. Pointer events, a
 * changed switch, a new parent, enabling and freshly read fields end in ShowState, which works out
 * the state anew, keeps it in _shown and sets or fades the tint. UpdateLook fades and leaves an
 * unchanged state alone; enabling and reading apply the tint at once.
 */
#include "engine/interface/Control.h"

#include "engine/interface/CanvasGroup.h"
#include "engine/types/Describe.h"

namespace engine {

void ControlLook::Describe(TypeBuilder& type) {
  type.Class<ControlLook>()
      .Field("transition", &ControlLook::transition)
      .Field("pressedColor", &ControlLook::pressedColor)
      .Field("disabledColor", &ControlLook::disabledColor)
      .Field("fadeDuration", &ControlLook::fadeDuration);
}

void Control::Describe(TypeBuilder& type) {
  type.Class<Control>()
      .Base<Component>()
      .Field("interactable", &Control::_interactable)
      .Field("targetGraphic", &Control::_targetGraphic)
      .Field("look", &Control::_look)
      .AfterRead(&Control::FieldsChanged);
}

void Control::FieldsChanged() {
  // Reading may change the colours but not the state, so this must not fade: a fading call would
  // return early.
  if (IsActiveAndEnabled()) ShowState(false);
}

void Control::SetInteractable(bool interactable) {
  if (interactable == _interactable) return;
  _interactable = interactable;
  UpdateLook();
}

bool Control::CanInteract() const {
  return _interactable && IsActiveAndEnabled() && CanvasGroup::LetsInteract(Transform());
}

Ref<Graphic> Control::TargetGraphic() const { return _targetGraphic ? _targetGraphic : Get<Graphic>(); }

void Control::OnPointerDown(PointerEvent&) {
  _pressed = true;
  UpdateLook();
}
void Control::OnPointerUp(PointerEvent&) {
  _pressed = false;
  UpdateLook();
}
void Control::OnEnable() { ShowState(false); }
// A press doesn't outlast being switched off, or the control would come back looking pressed.
void Control::OnDisable() { _pressed = false; }

void Control::ShowState(bool fading) {
  // Disabled goes before pressed. _shown is stored even when there is no graphic to tint.
  const State before = std::exchange(_shown, !CanInteract() ? State::Disabled
                                             : _pressed     ? State::Pressed
                                                            : State::Normal);
  if (fading && _shown == before) return;
  const Ref<Graphic> target = TargetGraphic();
  if (!target || _look.transition == ControlTransition::None) return;
  // A fade still running would write over the new tint.
  _fade.Kill();
  const Color color = _shown == State::Disabled  ? _look.disabledColor
                      : _shown == State::Pressed ? _look.pressedColor
                                                 : kWhite;
  if (!fading || _look.fadeDuration <= 0 || !IsActiveAndEnabled()) return target->SetTint(color);
  _fade = TweenTo<&Graphic::Tint, &Graphic::SetTint>(*target, color, _look.fadeDuration).SetUnscaled();
}

}  // namespace engine
