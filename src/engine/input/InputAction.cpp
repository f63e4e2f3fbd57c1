/*
 * Turns each frame's pointer and key readings into started, performed and cancelled events. Value
 * takes the first binding that isn't at zero, and Update compares it with the value it saw before:
 * leaving zero starts the action, coming back to zero cancels it. Enable puts the action into
 * Input's list, and Disable blanks its entry there.
 */
#include "engine/input/InputAction.h"

#include <algorithm>

#include "engine/input/Input.h"

namespace engine {

InputAction::InputAction(std::string name, InputActionKind kind, std::string_view binding)
    : _name(std::move(name)), _kind(kind) {
  if (!binding.empty()) AddBinding(binding);
}

void InputAction::AddBinding(std::string_view path) {
  constexpr std::string_view kKeyboard = "<Keyboard>/";
  if (path == "<Pointer>/press") {
    _bindings.push_back({Control::PointerPress, Key::None});
  } else if (path == "<Pointer>/position") {
    _bindings.push_back({Control::PointerPosition, Key::None});
  } else if (path == "<Android>/backButton") {
    _bindings.push_back({Control::Key, Key::BackButton});
  } else if (const auto* key =
                 path.starts_with(kKeyboard) ? EnumOf<Key>().Find(path.substr(kKeyboard.size()), true) : nullptr) {
    _bindings.push_back({Control::Key, static_cast<Key>(key->value)});
  } else {
    throw ArgumentError("There is no control \"" + std::string(path) + "\".", "path");
  }
}

void InputAction::Enable() {
  if (_enabled) return;
  _enabled = true;
  _inProgress = false;
  // A button takes the present value as already seen, so a key held now starts nothing until it is
  // pressed anew. A value action begins at zero, so the same key starts it with the next update.
  _last = _kind == InputActionKind::Button ? Value() : Vector2{};
  Input::Current()._actions.push_back(this);
}

void InputAction::Disable() {
  if (!_enabled) return;
  _enabled = false;
  auto& actions = Input::Current()._actions;
  // The entry becomes null instead of being erased, so the others keep their indices when a
  // handler disables an action.
  std::replace(actions.begin(), actions.end(), Ref<InputAction>(this), Ref<InputAction>());
  if (std::exchange(_inProgress, false)) Cancelled.Raise(*this);
}

Vector2 InputAction::Value() const {
  const Input& input = Input::Current();
  for (const Binding& binding : _bindings) {
    Vector2 value;
    switch (binding.control) {
      case Control::PointerPress:
        value.x = input.CurrentPointer().IsPressed() ? 1 : 0;
        break;
      case Control::PointerPosition:
        value = input.CurrentPointer().position;
        break;
      case Control::Key:
        value.x = input.IsHeld(binding.key) ? 1 : 0;
        break;
    }
    // A pointer at exactly {0, 0} counts as at rest too, and the next binding is asked.
    if (value != Vector2{}) return value;
  }
  return {};
}

void InputAction::Update() {
  const Vector2 value = Value();
  if (value == _last) return;
  const bool starts = _last == Vector2{};
  _last = value;
  if (value == Vector2{}) {
    // A button that was held when it was enabled never started, so letting it go raises nothing.
    if (std::exchange(_inProgress, false)) Cancelled.Raise(*this);
    return;
  }
  if (starts) {
    _inProgress = true;
    Started.Raise(*this);
  }
  // A handler may have disabled it.
  if (_inProgress && (starts || _kind == InputActionKind::Value)) Performed.Raise(*this);
}

}  // namespace engine
