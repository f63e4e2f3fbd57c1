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

// Screens may set a state before it wakes, and so move the knob.
void ToggleButton::FindPositions() {
  if (_offXPosition) return;
  _offXPosition = _toggleIndicator->AnchoredPosition().x;
  _onXPosition = _backgroundImage->RectTransform()->Size().x - _toggleIndicator->Size().x;
}

void ToggleButton::SetState(bool isOn) {
  FindPositions();
  _toggleIndicator->SetAnchoredPosition({PositionOf(isOn), _toggleIndicator->AnchoredPosition().y});
  _backgroundImage->SetColor(ColorOf(isOn));
  _currentState = isOn;
}

void ToggleButton::SetAnimatedState(bool isOn) {
  if (isOn == _currentState) return;
  FindPositions();
  _currentState = isOn;
  _tweenSequence.Kill();
  _tweenSequence =
      TweenSequence()
          .Append(TweenAnchoredX(*_toggleIndicator, PositionOf(isOn), _animationTime))
          .Join(TweenColor(*_backgroundImage, ColorOf(isOn), _animationTime).SetDelay(0.3f * _animationTime));
}

}  // namespace vantor
