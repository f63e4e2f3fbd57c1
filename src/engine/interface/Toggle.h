#pragma once

#include "engine/interface/Control.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

// Is on or off.
class Toggle : public Control, public IPointerClickHandler {
 public:
  static void Describe(TypeBuilder& type);

  bool IsOn() const noexcept { return _isOn; }
  void SetOn(bool on);
  AuthoredEvent<bool> onValueChanged;

  // What is seen while it's on.
  Ref<Graphic> Mark() const { return _mark; }

  void OnPointerClick(PointerEvent&) override;
  void OnEnable() override;

 private:
  void ShowMark();

  bool _isOn = false;
  Ref<Graphic> _mark;
};

}  // namespace engine
