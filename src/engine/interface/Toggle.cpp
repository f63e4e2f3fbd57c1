/*
 * Switches between on and off by a click or by SetOn, and shows a mark while on. The mark follows
 * before listeners are told, and again after reading data and on enabling, since those don't pass
 * through SetOn.
 */
#include "engine/interface/Toggle.h"

#include "engine/types/Describe.h"

namespace engine {

void Toggle::Describe(TypeBuilder& type) {
  type.Class<Toggle>()
      .Base<Control>()
      .Field("isOn", &Toggle::_isOn)
      .Field("mark", &Toggle::_mark)
      .Field("onValueChanged", &Toggle::onValueChanged)
      .Operation("SetOn", &Toggle::SetOn, {"on"})
      .AfterRead(&Toggle::ShowMark);
}

void Toggle::SetOn(bool on) {
  if (on == _isOn) return;
  _isOn = on;
  ShowMark();
  onValueChanged.Raise(on);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (CanInteract()) SetOn(!_isOn);
}

void Toggle::ShowMark() {
  if (_mark) _mark->SetEnabled(_isOn);
}

void Toggle::OnEnable() {
  Control::OnEnable();
  ShowMark();
}

}  // namespace engine
