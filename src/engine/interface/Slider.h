#pragma once

#include "engine/interface/Control.h"
#include "engine/interface/Layout.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

// To which side values grow.
ENGINE_ENUM(SliderDirection, Right, Left, Up, Down);
constexpr Axis AxisOf(SliderDirection direction) {
  return direction == SliderDirection::Right || direction == SliderDirection::Left ? Axis::Horizontal : Axis::Vertical;
}
constexpr bool IsBackwards(SliderDirection direction) {
  return direction == SliderDirection::Left || direction == SliderDirection::Down;
}
// Stretches a rectangle over a part of its parent along the direction, from 0 to 1.
void PlaceAlong(RectTransform& rect, SliderDirection direction, float begin, float end);

// A value between two others. Players drag its handle or touch the place where it shall be.
class Slider : public Control, public IPrepareDragHandler, public IDragHandler {
 public:
  static void Describe(TypeBuilder& type);

  float Value() const noexcept { return _value; }
  void SetValue(float value);  // taken to the nearest that is possible
  AuthoredEvent<float> onValueChanged;

  float MinValue() const noexcept { return _minValue; }
  float MaxValue() const noexcept { return _maxValue; }
  void SetRange(float min, float max);
  void SetTakesWholeNumbers(bool whole);
  // The value's place between the two ends, from 0 to 1.
  float NormalizedValue() const;
  void SetNormalizedValue(float value) { SetValue(Lerp(_minValue, _maxValue, value)); }

  // They lie in areas that are as long as the handle's way; both may be missing.
  Ref<engine::RectTransform> Handle() const { return _handle; }
  void SetParts(Ref<engine::RectTransform> fill, Ref<engine::RectTransform> handle);
  void SetDirection(SliderDirection direction);

  void OnPointerDown(PointerEvent& event) override;
  void OnPrepareDrag(PointerEvent& event) override { event.dragsAtOnce = true; }
  void OnDrag(PointerEvent& event) override;
  void OnEnable() override;

 private:
  float Possible(float value) const;
  void PlaceParts();
  void Follow(const PointerEvent& event);

  float _minValue = 0, _maxValue = 1, _value = 0;
  bool _wholeNumbers = false;
  SliderDirection _direction = SliderDirection::Right;
  Ref<engine::RectTransform> _fill, _handle;
  Vector2 _grip;  // from the handle's middle to where it's held
};

}  // namespace engine
