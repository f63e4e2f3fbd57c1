#include "engine/interface/Control.h"

#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"

namespace engine {

void ControlLook::Describe(TypeBuilder& type) {
  type.Class<ControlLook>()
      .Field("transition", &ControlLook::transition)
      .Field("pressedColor", &ControlLook::pressedColor)
      .Field("disabledColor", &ControlLook::disabledColor)
      .Field("fadeDuration", &ControlLook::fadeDuration)
      .Field("pressedSprite", &ControlLook::pressedSprite)
      .Field("disabledSprite", &ControlLook::disabledSprite);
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

void Control::SetLook(const ControlLook& look) {
  _look = look;
  ShowState(false);
}

void Control::OnPointerDown(PointerEvent&) {
  _pressed = true;
  UpdateLook();
}
void Control::OnPointerUp(PointerEvent&) {
  _pressed = false;
  UpdateLook();
}
void Control::OnEnable() { ShowState(false); }
void Control::OnDisable() { _pressed = false; }

void Control::ShowState(bool fading) {
  const State before = std::exchange(_shown, !CanInteract() ? State::Disabled
                                             : _pressed     ? State::Pressed
                                                            : State::Normal);
  if (fading && _shown == before) return;
  const Ref<Graphic> target = TargetGraphic();
  if (!target) return;
  _fade.Kill();
  if (_look.transition == ControlTransition::Color) {
    const Color color = _shown == State::Disabled  ? _look.disabledColor
                        : _shown == State::Pressed ? _look.pressedColor
                                                   : kWhite;
    if (!fading || _look.fadeDuration <= 0 || !IsActiveAndEnabled()) return target->SetTint(color);
    _fade = TweenTo<&Graphic::Tint, &Graphic::SetTint>(*target, color, _look.fadeDuration).SetUnscaled();
  } else if (_look.transition == ControlTransition::Sprite) {
    auto* image = dynamic_cast<Image*>(target.Get());
    if (image == nullptr) return;
    if (image->Sprite() != _shownSprite) _usualSprite = image->Sprite();  // others may have changed it
    const Ptr<Sprite>& own = _shown == State::Disabled  ? _look.disabledSprite
                             : _shown == State::Pressed ? _look.pressedSprite
                                                        : _usualSprite;
    _shownSprite = own ? own : _usualSprite;
    image->SetSprite(_shownSprite);
  }
}

}  // namespace engine
