/*
 * Watches the slider on the same object and moves it to its lower or upper end when its value
 * comes within the set fraction of that end. It listens from waking until it is destroyed.
 */
#include "ui/components/SliderSnapping.h"

#include "engine/interface/Slider.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void SliderSnapping::Describe(TypeBuilder& type) {
  type.Class<SliderSnapping>("Game.Core.Components.SliderSnapping")
      .Base<Component>()
      .Requires<Slider>()
      .Field("_snapToMinFraction", &SliderSnapping::_snapToMinFraction)
      .Field("_snapToMaxFraction", &SliderSnapping::_snapToMaxFraction);
}

void SliderSnapping::OnWake() {
  _slider = Get<Slider>();
  _slider->onValueChanged.Add(this, &SliderSnapping::OnValueChanged);
}

void SliderSnapping::OnDestroy() {
  if (_slider) _slider->onValueChanged.Remove(this, &SliderSnapping::OnValueChanged);
}

void SliderSnapping::OnValueChanged(float) {
  // Setting the value below can raise the same event again, and the flag makes that inner call
  // return. A slider whose ends are equal has no way to measure a fraction of.
  if (_changing || _slider->MinValue() == _slider->MaxValue()) return;
  _changing = true;
  // Clears the flag on leaving the method, whichever branch was taken.
  const Subscription end([this] { _changing = false; });
  const float fraction = _slider->NormalizedValue();
  if (_snapToMinFraction > 0 && fraction <= _snapToMinFraction) {
    _slider->SetValue(_slider->MinValue());
  } else if (_snapToMaxFraction < 1 && fraction >= _snapToMaxFraction) {
    _slider->SetValue(_slider->MaxValue());
  }
}

}  // namespace vantor
