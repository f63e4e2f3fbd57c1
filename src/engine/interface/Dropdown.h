#pragma once

#include "engine/interface/Control.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

class Image;
class Label;
class Sprite;

struct DropdownOption {
  static void Describe(TypeBuilder& type);
  std::string text;
  Ptr<Sprite> sprite;
};

// One of several options, which are shown in a list while one is chosen.
//
// The list is a copy of a part that is authored with the control and switched off. In it the first toggle stands for
// the options: each gets a copy, with the first label and, for its sprite, the image named "Icon" below it.
class Dropdown : public Control, public IPointerClickHandler {
 public:
  static void Describe(TypeBuilder& type);

  const std::vector<DropdownOption>& Options() const noexcept { return _options; }
  void SetOptions(std::vector<DropdownOption> options);
  void SetOptions(const std::vector<std::string>& texts);

  int Value() const noexcept { return _value; }  // index of the chosen option, or -1
  void SetValue(int value);                      // taken to the nearest that is possible
  AuthoredEvent<int> onValueChanged;

  Ref<Label> Caption() const { return _caption; }
  void SetParts(Ref<Label> caption, Ref<engine::RectTransform> list);

  bool IsOpen() const { return static_cast<bool>(_openList); }
  void Open();
  void Close();

  void OnPointerClick(PointerEvent&) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowCaption();
  void AddOption(SceneObject& original, int index);

  std::vector<DropdownOption> _options;
  int _value = 0;
  Ref<Label> _caption;
  Ref<engine::RectTransform> _list;
  Ref<SceneObject> _openList, _blocker;
};

}  // namespace engine
