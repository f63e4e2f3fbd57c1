#include "engine/interface/Toggle.h"

#include <algorithm>

#include "engine/types/Describe.h"

namespace engine {

void Toggle::Describe(TypeBuilder& type) {
  type.Class<Toggle>()
      .Base<Control>()
      .Field("isOn", &Toggle::_isOn)
      .Field("mark", &Toggle::_mark)
      .Field("group", &Toggle::_group)
      .Field("onValueChanged", &Toggle::onValueChanged)
      .Operation("SetOn", &Toggle::SetOn, {"on"})
      .AfterRead(&Toggle::ShowMark);
}

void Toggle::SetOn(bool on) {
  if (on == _isOn) return;
  const Ptr<Toggle> pin(this);  // the others' listeners may destroy it
  _isOn = on;
  ShowMark();
  if (on && _group && IsActiveAndEnabled()) _group->SwitchOthersOff(*this);
  onValueChanged.Raise(on);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (!CanInteract()) return;
  if (_isOn && _group && !_group->AllowsNone()) return;
  SetOn(!_isOn);
}

void Toggle::SetMark(Ref<Graphic> mark) {
  _mark = std::move(mark);
  ShowMark();
}

void Toggle::ShowMark() {
  if (_mark) _mark->SetEnabled(_isOn);
}

void Toggle::SetGroup(Ref<ToggleGroup> group) {
  if (group == _group) return;
  if (_group) std::erase(_group->_toggles, this);
  _group = std::move(group);
  if (!_group || !IsActiveAndEnabled()) return;
  _group->_toggles.push_back(this);
  if (_isOn) _group->SwitchOthersOff(*this);
}

void Toggle::OnEnable() {
  Control::OnEnable();
  ShowMark();
  if (!_group) return;
  _group->_toggles.push_back(this);
  if (_isOn) _group->SwitchOthersOff(*this);
}

void Toggle::OnDisable() {
  Control::OnDisable();
  if (_group) std::erase(_group->_toggles, this);
}

void ToggleGroup::Describe(TypeBuilder& type) {
  type.Class<ToggleGroup>().Base<Component>().Field("allowNone", &ToggleGroup::_allowNone);
}

Ref<Toggle> ToggleGroup::Active() const {
  const auto found =
      std::find_if(_toggles.begin(), _toggles.end(), [](const Toggle* toggle) { return toggle->IsOn(); });
  return found != _toggles.end() ? Ref<Toggle>(*found) : Ref<Toggle>();
}

void ToggleGroup::SwitchOthersOff(const Toggle& on) {
  const std::vector<Ref<Toggle>> toggles(_toggles.begin(), _toggles.end());
  for (const Ref<Toggle>& toggle : toggles) {
    if (toggle && toggle != &on) toggle->SetOn(false);
  }
}

}  // namespace engine
