#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/types/Enum.h"

namespace engine {

class InputAction;

// The values are the usage codes of USB keyboards, which windows also use.
ENGINE_ENUM(Key, None = 0, A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit1,
            Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0, Enter, Escape, Backspace, Tab,
            Space, Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon = 51, Quote, Backquote, Comma, Period,
            Slash, CapsLock, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Insert = 73, Home, PageUp, Delete, End,
            PageDown, RightArrow, LeftArrow, DownArrow, UpArrow, NumpadMultiply = 85, NumpadMinus, NumpadPlus,
            NumpadEnter, Numpad1, Numpad2, Numpad3, Numpad4, Numpad5, Numpad6, Numpad7, Numpad8, Numpad9, Numpad0,
            LeftCtrl = 224, LeftShift, LeftAlt, LeftMeta, RightCtrl, RightShift, RightAlt, RightMeta, BackButton = 270);

enum class PointerPhase { Hovering, Began, Moved, Stationary, Ended, Cancelled };

// A finger on the screen, or the mouse. A finger's pointer goes after the frame in which it ended.
struct Pointer {
  static constexpr int kMouse = -1;

  int finger = kMouse;
  PointerPhase phase = PointerPhase::Hovering;
  Vector2 position;  // pixels from the screen's lower left corner
  Vector2 delta;     // since the last frame

  // Began is the first frame of a press; in the frames of Ended and Cancelled it is over.
  bool IsPressed() const noexcept {
    return phase == PointerPhase::Began || phase == PointerPhase::Moved || phase == PointerPhase::Stationary;
  }
};

enum class InputDeviceKind { Pointer, Keyboard, Android };

// A device that is off reports nothing. Switching it off cancels its presses in progress with the next update.
class InputDevice {
 public:
  explicit InputDevice(InputDeviceKind kind) : _kind(kind) {}
  InputDeviceKind Kind() const noexcept { return _kind; }
  bool IsEnabled() const noexcept { return _enabled; }
  void SetEnabled(bool enabled);

 private:
  InputDeviceKind _kind;
  bool _enabled = true;
};

// What players do, the same for windows, tests and replays: they report it here, and the next frame's input stage
// processes it. All readings are constant from then until the next frame. A pointer or key changes its pressed state at
// most once in a frame; what was reported after such a second change waits for the next one, so that no tap is missed.
class Input {
 public:
  static Input& Current();
  Input();

  // Reports.
  void PressPointer(int finger, Vector2 position);
  void MovePointer(int finger, Vector2 position);
  void ReleasePointer(int finger, Vector2 position);
  void TurnWheel(Vector2 steps);  // up and right are positive
  void PressKey(Key key);         // again while it is held: it repeats
  void ReleaseKey(Key key);
  void TypeText(std::string text);  // what the keys, or an input method, wrote

  // Readings of this frame.
  const std::vector<Pointer>& Pointers() const noexcept { return _pointers; }
  // The mouse, or the finger that went down while no other pointer was pressed. It stays where it was let go.
  const Pointer& CurrentPointer() const noexcept { return _current; }
  Vector2 Wheel() const noexcept { return _wheel; }
  bool IsHeld(Key key) const noexcept { return StateOf(key).held; }
  bool WasPressed(Key key) const noexcept { return StateOf(key).pressed; }
  bool WasReleased(Key key) const noexcept { return StateOf(key).released; }
  bool WasTyped(Key key) const noexcept { return StateOf(key).typed; }  // pressed, or repeated while held
  const std::string& TypedText() const noexcept { return _typedText; }
  // A key, a button or a finger, whichever.
  bool WasAnythingPressed() const noexcept;

  // After each update, when input actions were told of it.
  Event<void()> Updated;

  std::span<InputDevice> Devices() noexcept { return _devices; }
  InputDevice& Device(InputDeviceKind kind) noexcept { return _devices[static_cast<size_t>(kind)]; }

 private:
  friend class InputAction;
  friend class InputDevice;
  enum class ReportKind { PointerPress, PointerMove, PointerRelease, PointerCancel, Wheel, KeyPress, KeyRelease, Text };
  struct Report {
    ReportKind kind;
    int subject = 0;  // finger or key
    Vector2 value;
    std::string text;
  };
  struct KeyState {
    Key key = Key::None;
    bool held = false, pressed = false, released = false, typed = false;
  };

  static InputDeviceKind DeviceOf(const Report& report) noexcept;
  void Add(Report report);
  void Update();
  void BeginFrame();
  // False when the report has to wait for the next frame.
  bool Apply(const Report& report);
  bool ApplyToPointer(const Report& report);
  bool ApplyToKey(const Report& report);
  void CancelPresses(InputDeviceKind device);
  Pointer* FindPointer(int finger) noexcept;
  const KeyState& StateOf(Key key) const noexcept;

  std::deque<Report> _reports;
  std::vector<Pointer> _pointers;
  Pointer _current;
  std::vector<KeyState> _keys;  // those that are held or changed
  Vector2 _wheel;
  std::string _typedText;
  InputDevice _devices[3] = {InputDevice(InputDeviceKind::Pointer), InputDevice(InputDeviceKind::Keyboard),
                             InputDevice(InputDeviceKind::Android)};
  std::vector<Ref<InputAction>> _actions;  // the enabled ones
};

}  // namespace engine
