/*
 * Opens a list of options over everything else and turns a tap on one of them into the new value.
 * Open copies the authored list, puts a clear blocker under the copy and makes one toggle for each
 * option; a changed toggle closes the list and then sets the value. IsOpen rests on _openList
 * alone, and Close empties it together with _blocker. The caption follows _value, whether it is
 * set, read or cut down by fewer options.
 */
#include "engine/interface/Dropdown.h"

#include <algorithm>

#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Toggle.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {
constexpr int kListOrder = 30000;  // over all other canvases
}

void DropdownOption::Describe(TypeBuilder& type) {
  type.Class<DropdownOption>().Field("text", &DropdownOption::text).Field("sprite", &DropdownOption::sprite);
}

void Dropdown::Describe(TypeBuilder& type) {
  type.Class<Dropdown>()
      .Base<Control>()
      .Field("options", &Dropdown::_options)
      .Field("value", &Dropdown::_value)
      .Field("caption", &Dropdown::_caption)
      .Field("list", &Dropdown::_list)
      .Field("onValueChanged", &Dropdown::onValueChanged)
      .AfterRead(&Dropdown::ShowCaption);
}

void Dropdown::SetOptions(std::vector<DropdownOption> options) {
  // The toggles of an open list hold indices into the old options.
  Close();
  _options = std::move(options);
  // With the value at 2, a single option leaves 0 and no options leave -1. A value of -1 stays,
  // and listeners aren't told.
  _value = std::min(_value, static_cast<int>(_options.size()) - 1);
  ShowCaption();
}

void Dropdown::SetOptions(const std::vector<std::string>& texts) {
  std::vector<DropdownOption> options;
  for (const std::string& text : texts) options.push_back({text, {}});
  SetOptions(std::move(options));
}

void Dropdown::SetValue(int value) {
  value = std::clamp(value, -1, static_cast<int>(_options.size()) - 1);
  if (value == _value) return;
  _value = value;
  ShowCaption();
  // Raised last, so that listeners find the value and the caption already changed.
  onValueChanged.Raise(value);
}

void Dropdown::SetParts(Ref<Label> caption, Ref<engine::RectTransform> list) {
  const Ptr<Dropdown> pin(this);  // who hears that the list is off may end it
  _caption = std::move(caption);
  _list = std::move(list);
  if (_list) _list->Owner().SetActive(false);
  ShowCaption();
}

void Dropdown::ShowCaption() {
  // A value that was read hasn't gone through the clamp in SetValue, so it may lie outside the
  // options.
  const bool chosen = _value >= 0 && _value < static_cast<int>(_options.size());
  if (_caption) _caption->SetText(chosen ? _options[static_cast<size_t>(_value)].text : "");
}

void Dropdown::OnEnable() {
  Control::OnEnable();
  if (_list) _list->Owner().SetActive(false);
  ShowCaption();
}

void Dropdown::OnDisable() {
  Control::OnDisable();
  Close();
}

void Dropdown::OnPointerClick(PointerEvent&) {
  if (CanInteract()) Open();
}

void Dropdown::Open() {
  const Ref<engine::Canvas> canvas = GetInParents<engine::Canvas>();
  if (IsOpen() || !_list || !canvas) return;
  // What is touched beside the list closes it, and nothing else happens.
  _blocker = SceneObject::CreateRect("Blocker", &canvas->Root().Transform());
  engine::RectTransform& all = *_blocker->RectTransform();
  all.SetAnchors({0, 0}, {1, 1});
  all.SetSizeDelta({0, 0});
  _blocker->Add<Image>().SetColor(kClear);
  _blocker->Add<PointerTrigger>().On(PointerEventKind::Click).Add(this, [this](PointerEvent&) { Close(); });

  _openList = SceneObject::Instantiate(_list->Owner(), _list->Parent());
  _openList->SetActive(true);
  // Their own canvases lift both out of the order around them: the blocker at 29999, the list
  // above it at 30000.
  for (const Ref<SceneObject>& object : {_blocker, _openList}) {
    auto& own = object->Add<engine::Canvas>();
    own.SetSortingOrder(object == _blocker ? kListOrder - 1 : kListOrder);
    own.SetOverridesSorting(true);
  }
  const Ref<Toggle> original = _openList->GetInChildren<Toggle>(true);
  // A list without a toggle still opens, but shows no options.
  if (!original) return;
  for (size_t i = 0; i < _options.size(); ++i) AddOption(original->Owner(), static_cast<int>(i));
  // Switched off after the copying, since it is the pattern and not an option.
  original->Owner().SetActive(false);
}

void Dropdown::AddOption(SceneObject& original, int index) {
  const DropdownOption& option = _options[static_cast<size_t>(index)];
  const Ref<SceneObject> item = SceneObject::Instantiate(original, original.Transform().Parent());
  item->SetName(option.text);
  item->SetActive(true);
  const Ref<Toggle> toggle = item->Get<Toggle>();
  // Set before the listener is added, or marking the chosen option could close the list while it
  // is being built.
  toggle->SetOn(index == _value);
  // The new state doesn't matter: a tap on the chosen option switches its toggle off, which closes
  // the list and leaves the value as it is.
  toggle->onValueChanged.Add(this, [this, index](bool) {
    Close();
    SetValue(index);
  });
  if (const auto label = item->GetInChildren<Label>(true)) label->SetText(option.text);
  const engine::Transform* icon = item->Transform().Find("Icon");
  if (const auto image = icon != nullptr ? icon->Get<Image>() : Ref<Image>()) {
    image->SetSprite(option.sprite);
    image->Owner().SetActive(static_cast<bool>(option.sprite));
  }
}

void Dropdown::Close() {
  // The members are emptied before Destroy runs, so a Close that is called meanwhile finds nothing
  // to destroy again.
  Destroy(std::exchange(_openList, {}));
  Destroy(std::exchange(_blocker, {}));
}

}  // namespace engine
