#pragma once

#include "engine/interface/Slider.h"

namespace engine {

// Shows which part of something longer is seen, and moves it.
class ScrollBar : public Control, public IPrepareDragHandler, public IDragHandler {
 public:
  static void Describe(TypeBuilder& type);

  float Value() const noexcept { return _value; }  // 0 at the beginning, 1 at the end
  void SetValue(float value);
  float Size() const noexcept { return _size; }  // of the seen part, from 0 to 1
  void SetSize(float size);
  AuthoredEvent<float> onValueChanged;

  // Lies in an area that is as long as its way.
  Ref<engine::RectTransform> Handle() const { return _handle; }
  void SetHandle(Ref<engine::RectTransform> handle);
  SliderDirection Direction() const noexcept { return _direction; }
  void SetDirection(SliderDirection direction);

  void OnPointerDown(PointerEvent& event) override;
  void OnPrepareDrag(PointerEvent& event) override { event.dragsAtOnce = true; }
  void OnDrag(PointerEvent& event) override;
  void OnEnable() override;

 private:
  void PlaceHandle();
  // Where the pointer is on the handle's way, from 0 to 1.
  std::optional<float> PlaceOf(const PointerEvent& event) const;

  float _value = 0, _size = 0.2f;
  SliderDirection _direction = SliderDirection::Right;
  Ref<engine::RectTransform> _handle;
  float _grip = 0;  // from the handle's beginning to where it's held
};

}  // namespace engine
