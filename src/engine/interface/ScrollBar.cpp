/*
 * Turns a value and a size into a stretch of the handle's way, and a pointer on that way back into
 * a value. Setters that change the stretch place the handle anew; a press stores the grip that
 * later drags subtract.
 */
#include "engine/interface/ScrollBar.h"

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace engine {

void ScrollBar::Describe(TypeBuilder& type) {
  type.Class<ScrollBar>()
      .Base<Control>()
      .Field("value", &ScrollBar::_value)
      .Field("size", &ScrollBar::_size)
      .Field("direction", &ScrollBar::_direction)
      .Field("handle", &ScrollBar::_handle)
      .Field("onValueChanged", &ScrollBar::onValueChanged)
      .AfterRead(&ScrollBar::PlaceHandle);
}

void ScrollBar::SetValue(float value) {
  value = Clamp01(value);
  if (value == _value) return;
  _value = value;
  PlaceHandle();
  onValueChanged.Raise(value);
}

void ScrollBar::SetSize(float size) {
  size = Clamp01(size);
  if (size == _size) return;
  _size = size;
  PlaceHandle();
}

void ScrollBar::SetHandle(Ref<engine::RectTransform> handle) {
  _handle = std::move(handle);
  PlaceHandle();
}

void ScrollBar::SetDirection(SliderDirection direction) {
  _direction = direction;
  PlaceHandle();
}

void ScrollBar::OnEnable() {
  Control::OnEnable();
  PlaceHandle();
}

void ScrollBar::PlaceHandle() {
  // The handle's beginning has only 1 - size to move in. Value 0.5 with size 0.2 covers 0.4 to
  // 0.6, and value 1 ends exactly at 1.
  const float begin = _value * (1 - _size);
  if (_handle) PlaceAlong(*_handle, _direction, begin, begin + _size);
}

std::optional<float> ScrollBar::PlaceOf(const PointerEvent& event) const {
  return _handle ? PlaceOnWay(_handle->Parent(), _direction, event) : std::nullopt;
}

void ScrollBar::OnPointerDown(PointerEvent& event) {
  Control::OnPointerDown(event);
  const auto at = PlaceOf(event);
  if (!at) return;
  _grip = *at - _value * (1 - _size);
  if (_grip >= 0 && _grip <= _size) return;
  // A press at 0.9 beside a handle of size 0.2 gives (0.9 - 0.1) / 0.8 = 1.
  _grip = _size / 2;  // beside the handle: its middle comes there
  OnDrag(event);
}

void ScrollBar::OnDrag(PointerEvent& event) {
  const auto at = PlaceOf(event);
  // A handle of size 1 fills its way: nothing to move, and the division would be by 0.
  if (at && CanInteract() && _size < 1) SetValue((*at - _grip) / (1 - _size));
}

}  // namespace engine
