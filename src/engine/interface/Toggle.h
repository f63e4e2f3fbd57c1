#pragma once

#include "engine/interface/Control.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

class ToggleGroup;

// Is on or off.
class Toggle : public Control, public IPointerClickHandler {
 public:
  static void Describe(TypeBuilder& type);

  bool IsOn() const noexcept { return _isOn; }
  void SetOn(bool on);
  AuthoredEvent<bool> onValueChanged;

  // What is seen while it's on.
  Ref<Graphic> Mark() const { return _mark; }
  void SetMark(Ref<Graphic> mark);
  Ref<ToggleGroup> Group() const { return _group; }
  void SetGroup(Ref<ToggleGroup> group);

  void OnPointerClick(PointerEvent&) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class ToggleGroup;
  void ShowMark();

  bool _isOn = false;
  Ref<Graphic> _mark;
  Ref<ToggleGroup> _group;
};

// Toggles of which at most one is on.
class ToggleGroup : public Component {
 public:
  static void Describe(TypeBuilder& type);

  // Whether the one that is on can be switched off by hand.
  bool AllowsNone() const noexcept { return _allowNone; }
  void SetAllowsNone(bool allows) { _allowNone = allows; }
  Ref<Toggle> Active() const;
  const std::vector<Toggle*>& Toggles() const noexcept { return _toggles; }

 private:
  friend class Toggle;
  void SwitchOthersOff(const Toggle& on);

  bool _allowNone = false;
  std::vector<Toggle*> _toggles;  // the active ones
};

}  // namespace engine
