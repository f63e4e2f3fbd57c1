#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"

namespace engine {

enum class Key : int;

enum class InputActionKind {
  Value,   // performed whenever the value changes, until it is back at zero
  Button,  // performed once for each press; one that was down before the action was enabled doesn't count
};

// Something that players can do, whatever device they do it with. A binding is the path of a control:
// "<Pointer>/press", "<Pointer>/position", "<Android>/backButton", or "<Keyboard>/" and the name of a key. It works
// while it is enabled.
class InputAction : public Shared {
 public:
  explicit InputAction(std::string name, InputActionKind kind = InputActionKind::Value, std::string_view binding = {});

  const std::string& Name() const noexcept { return _name; }
  void AddBinding(std::string_view path);
  void Enable();
  // Cancels what is in progress.
  void Disable();

  // Of the first control that isn't at rest: a position in pixels, or {1, 0} for what is pressed.
  Vector2 Value() const;

  Event<void(InputAction&)> Started, Performed, Cancelled;

 private:
  friend class Input;
  enum class Control { PointerPress, PointerPosition, Key };
  struct Binding {
    Control control;
    engine::Key key;
  };
  void Update();

  std::string _name;
  InputActionKind _kind;
  std::vector<Binding> _bindings;
  bool _enabled = false;
  bool _inProgress = false;
  Vector2 _last;
};

}  // namespace engine
