/*
 * Moves a knob and tints its background to show one boolean. SetState applies both at once and
 * SetAnimatedState tweens them, and the two take their targets from PositionOf and ColorOf, so
 * they agree on where each state ends.
 */
#include "ui/buttons/ToggleButton.h"

#include "engine/interface/Image.h"
#include "engine/interface/InterfaceTweens.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void ToggleButton::Describe(TypeBuilder& type) {
  type.Class<ToggleButton>("Zelkor.UI.Components.ToggleButton")
      .Base<Component>()
      .Field("_backgroundImage", &ToggleButton::_backgroundImage)
      .Option("Required")
      .Field("_toggleIndicator", &ToggleButton::_toggleIndicator)
      .Option("Required")
      .Field("_animationTime", &ToggleButton::_animationTime)
      .Field("_onBackgroundColor", &ToggleButton::_onBackgroundColor)
      .Field("_offBackgroundColor", &ToggleButton::_offBackgroundColor);
}

float ToggleButton::PositionOf(bool isOn) {
  // Read once, before the first move, because a later read could find the knob on its way or at
  // the other end.
  if (!_offXPosition) _offXPosition = _toggleIndicator->AnchoredPosition().x;
  // A background 100 wide and a knob 40 wide give 60 for on.
  return isOn ? _backgroundImage->RectTransform()->Size().x - _toggleIndicator->Size().x : *_offXPosition;
}

void ToggleButton::SetState(bool isOn) {
  _toggleIndicator->SetAnchoredPosition({PositionOf(isOn), _toggleIndicator->AnchoredPosition().y});
  _backgroundImage->SetColor(ColorOf(isOn));
  _currentState = isOn;
}

void ToggleButton::SetAnimatedState(bool isOn) {
  if (isOn == _currentState) return;
  _currentState = isOn;
  // The old sequence would go on writing the same position and colour as the new one.
  _tweenSequence.Kill();
  _tweenSequence =
      TweenSequence()
          .Append(TweenAnchoredX(*_toggleIndicator, PositionOf(isOn), _animationTime))
          .Join(TweenColor(*_backgroundImage, ColorOf(isOn), _animationTime).SetDelay(0.3f * _animationTime));
}

}  // namespace vantor
