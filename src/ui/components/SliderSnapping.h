#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Slider;
}

namespace vantor {

// Takes the slider of its object to an end when it comes near. Fractions of its way; 0 and 1 snap nothing.
class SliderSnapping : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnDestroy() override;

 private:
  void OnValueChanged(float value);

  engine::Ref<engine::Slider> _slider;
  bool _changing = false;
  float _snapToMinFraction = 0, _snapToMaxFraction = 1;
};

}  // namespace vantor
