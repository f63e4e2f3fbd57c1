/*
 * Keeps a number between two ends and shows it by stretching a fill and moving a handle. Touches
 * and drags go through Follow, which turns a point into a share of the way and hands it on to
 * SetValue. There the value is limited, the parts are placed, and only then are listeners told.
 */
#include "engine/interface/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace engine {

void PlaceAlong(RectTransform& rect, SliderDirection direction, float begin, float end) {
  // Backwards directions count from the far end: 0 to 0.3 becomes 0.7 to 1. The pair is complete
  // before either variable is overwritten.
  if (IsBackwards(direction)) std::tie(begin, end) = std::pair(1 - end, 1 - begin);
  Vector2 min{0, 0}, max{1, 1};
  (AxisOf(direction) == Axis::Horizontal ? min.x : min.y) = begin;
  (AxisOf(direction) == Axis::Horizontal ? max.x : max.y) = end;
  rect.SetAnchors(min, max);
}

void Slider::Describe(TypeBuilder& type) {
  type.Class<Slider>()
      .Base<Control>()
      .Field("minValue", &Slider::_minValue)
      .Field("maxValue", &Slider::_maxValue)
      .Field("value", &Slider::_value)
      .Field("wholeNumbers", &Slider::_wholeNumbers)
      .Field("direction", &Slider::_direction)
      .Field("fill", &Slider::_fill)
      .Field("handle", &Slider::_handle)
      .Field("onValueChanged", &Slider::onValueChanged)
      .Operation("SetValue", &Slider::SetValue, {"value"})
      .AfterRead(&Slider::PlaceParts);
}

float Slider::Possible(float value) const {
  // The ends may be given in falling order, while std::clamp needs them rising.
  value = std::clamp(value, std::min(_minValue, _maxValue), std::max(_minValue, _maxValue));
  return _wholeNumbers ? std::round(value) : value;
}

void Slider::SetValue(float value) {
  value = Possible(value);
  if (value == _value) return;
  _value = value;
  PlaceParts();
  onValueChanged.Raise(value);
}

void Slider::SetRange(float min, float max) {
  if (min == _minValue && max == _maxValue) return;
  _minValue = min;
  _maxValue = max;
  // A value that stays the same still lies elsewhere in a new range, and SetValue returns early
  // for it without placing anything.
  PlaceParts();
  SetValue(_value);
}

void Slider::SetTakesWholeNumbers(bool whole) {
  _wholeNumbers = whole;
  SetValue(_value);
}

float Slider::NormalizedValue() const {
  return _maxValue != _minValue ? Clamp01((_value - _minValue) / (_maxValue - _minValue)) : 0;
}

void Slider::SetParts(Ref<engine::RectTransform> fill, Ref<engine::RectTransform> handle) {
  _fill = std::move(fill);
  _handle = std::move(handle);
  PlaceParts();
}

void Slider::SetDirection(SliderDirection direction) {
  _direction = direction;
  PlaceParts();
}

void Slider::OnEnable() {
  Control::OnEnable();
  // Values read from data haven't passed through SetValue. This corrects them without raising
  // onValueChanged.
  _value = Possible(_value);
  PlaceParts();
}

void Slider::PlaceParts() {
  const float at = NormalizedValue();
  if (_fill) PlaceAlong(*_fill, _direction, 0, at);
  if (_handle) PlaceAlong(*_handle, _direction, at, at);
}

void Slider::OnPointerDown(PointerEvent& event) {
  Control::OnPointerDown(event);
  // A handle caught off its middle keeps that distance while dragged; anywhere else the grip stays
  // zero and the middle goes to the finger.
  _grip = {};
  if (_handle && ContainsScreenPoint(*_handle, event.position, event.pressCamera.Get())) {
    const auto point = ScreenToLocal(*_handle, event.position, event.pressCamera.Get());
    _grip = *point - _handle->Rect().Center();
  } else {
    Follow(event);
  }
}

void Slider::OnDrag(PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
  if (!CanInteract()) return;
  const engine::Transform* way = _handle ? _handle->Parent() : _fill ? _fill->Parent() : &Transform();
  const auto* area = dynamic_cast<const engine::RectTransform*>(way);
  const auto point = area != nullptr ? ScreenToLocal(*area, event.position, event.pressCamera.Get()) : std::nullopt;
  const Axis axis = AxisOf(_direction);
  if (!point || Along(area->Size(), axis) <= 0) return;
  // In an area 200 wide that begins at -100, a point at 50 with a grip of 10 gives (50 - 10 + 100)
  // / 200 = 0.7, or 0.3 when backwards.
  const float at = Clamp01(Along(*point - _grip - area->Rect().Min(), axis) / Along(area->Size(), axis));
  SetNormalizedValue(IsBackwards(_direction) ? 1 - at : at);
}

}  // namespace engine
