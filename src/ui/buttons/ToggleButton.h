#pragma once

#include <optional>

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
}

namespace vantor {

// A switch whose knob slides from the left end of its background to the right one.
class ToggleButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SetState(bool isOn);
  void SetAnimatedState(bool isOn);
  bool CurrentState() const noexcept { return _currentState; }

  void OnDestroy() override { _tweenSequence.Kill(); }

 private:
  float PositionOf(bool isOn);
  engine::Color ColorOf(bool isOn) const noexcept { return isOn ? _onBackgroundColor : _offBackgroundColor; }

  engine::Ref<engine::Image> _backgroundImage;
  engine::Ref<engine::RectTransform> _toggleIndicator;
  float _animationTime = 0.2f;
  engine::Color _onBackgroundColor = engine::kWhite, _offBackgroundColor = engine::kWhite;
  std::optional<float> _offXPosition;  // where the knob was before it first moved
  bool _currentState = false;
  engine::Tween _tweenSequence;
};

}  // namespace vantor
