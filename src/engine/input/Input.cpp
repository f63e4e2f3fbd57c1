/*
 * Collects reports of pointers, keys, wheel and text in a queue and turns them once a frame into
 * the state that others read. Update clears what counted for one frame, then applies reports in
 * order until one would change a key or pointer a second time; that one and all behind it wait for
 * the next frame. So a press and release that arrive together are still seen one after the other.
 * The input actions follow, and Updated is raised last, when all is up to date.
 */
#include "engine/input/Input.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/input/InputAction.h"

namespace engine {

namespace {

// Whether a press began or ended in this frame; only a frame's first change counts in it.
bool HasChanged(const Pointer& pointer) {
  return pointer.phase == PointerPhase::Began || pointer.phase == PointerPhase::Ended ||
         pointer.phase == PointerPhase::Cancelled;
}

}  // namespace

void InputDevice::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  if (!enabled) Input::Current().CancelPresses(_kind);
}

Input& Input::Current() { return App::Current().Static<Input>(); }

Input::Input() {
  App& app = App::Current();
  app.On(Stage::Input, [this] { Update(); });
  // What is let go while another program has the focus is never reported.
  app.FocusChanged.Add([this](bool focus) {
    if (focus) return;
    for (const InputDevice& device : _devices) CancelPresses(device.Kind());
  });
}

void Input::PressPointer(int finger, Vector2 position) { Add({ReportKind::PointerPress, finger, position, {}}); }
void Input::MovePointer(int finger, Vector2 position) { Add({ReportKind::PointerMove, finger, position, {}}); }
void Input::ReleasePointer(int finger, Vector2 position) { Add({ReportKind::PointerRelease, finger, position, {}}); }
void Input::TurnWheel(Vector2 steps) { Add({ReportKind::Wheel, 0, steps, {}}); }
void Input::PressKey(Key key) { Add({ReportKind::KeyPress, static_cast<int>(key), {}, {}}); }
void Input::ReleaseKey(Key key) { Add({ReportKind::KeyRelease, static_cast<int>(key), {}, {}}); }
void Input::TypeText(std::string text) { Add({ReportKind::Text, 0, {}, std::move(text)}); }

// The back button is a device of its own, so turning off the keyboard leaves it working.
InputDeviceKind Input::DeviceOf(const Report& report) noexcept {
  switch (report.kind) {
    case ReportKind::KeyPress:
    case ReportKind::KeyRelease:
      return report.subject == static_cast<int>(Key::BackButton) ? InputDeviceKind::Android : InputDeviceKind::Keyboard;
    case ReportKind::Text:
      return InputDeviceKind::Keyboard;
    default:
      return InputDeviceKind::Pointer;
  }
}

void Input::Add(Report report) {
  // A disabled device's reports are dropped here. The releases made by CancelPresses go straight
  // into the queue, or they would be lost after SetEnabled(false).
  if (Device(DeviceOf(report)).IsEnabled()) _reports.push_back(std::move(report));
}

// Forgets the device's waiting reports, then puts an end to each press already applied, ahead of
// what other devices have waiting. A press still in the queue simply vanishes. Erasing first also
// removes the endings of an earlier call, so that none comes twice.
void Input::CancelPresses(InputDeviceKind device) {
  std::erase_if(_reports, [device](const Report& report) { return DeviceOf(report) == device; });
  if (device == InputDeviceKind::Pointer) {
    for (const Pointer& pointer : _pointers) {
      if (pointer.IsPressed()) _reports.push_front({ReportKind::PointerCancel, pointer.finger, {}, {}});
    }
  }
  for (const KeyState& state : _keys) {
    Report release{ReportKind::KeyRelease, static_cast<int>(state.key), {}, {}};
    if (state.held && DeviceOf(release) == device) _reports.push_front(std::move(release));
  }
}

void Input::Update() {
  BeginFrame();
  while (!_reports.empty() && Apply(_reports.front())) _reports.pop_front();
  // _current is a copy. When its finger has left the list, it keeps the last position.
  if (const Pointer* pointer = FindPointer(_current.finger)) _current = *pointer;

  std::erase(_actions, nullptr);
  // An index stays good if an action's Update adds to the list; an iterator might not.
  for (size_t i = 0; i < _actions.size(); ++i) {
    if (const Ptr<InputAction> action = _actions[i].Lock()) action->Update();
  }
  Updated.Raise();
}

void Input::BeginFrame() {
  // A finger is shown for the one frame in which it was lifted or cancelled and then goes. The
  // mouse stays and hovers.
  std::erase_if(_pointers, [](const Pointer& pointer) {
    return pointer.finger != Pointer::kMouse && HasChanged(pointer) && !pointer.IsPressed();
  });
  const auto begin = [](Pointer& pointer) {
    pointer.phase = pointer.IsPressed() ? PointerPhase::Stationary : PointerPhase::Hovering;
    pointer.delta = {};
  };
  std::for_each(_pointers.begin(), _pointers.end(), begin);
  begin(_current);
  std::erase_if(_keys, [](const KeyState& state) { return !state.held; });
  // Leaves only `held`, so pressed, released and typed last one frame.
  for (KeyState& state : _keys) state = {.key = state.key, .held = true};
  _wheel = {};
  _typedText.clear();
}

// False means that the report can't be applied in this frame and must stay at the front.
bool Input::Apply(const Report& report) {
  switch (report.kind) {
    case ReportKind::Wheel:
      _wheel += report.value;
      return true;
    case ReportKind::Text:
      _typedText += report.text;
      return true;
    case ReportKind::KeyPress:
    case ReportKind::KeyRelease:
      return ApplyToKey(report);
    default:
      return ApplyToPointer(report);
  }
}

bool Input::ApplyToPointer(const Report& report) {
  Pointer* pointer = FindPointer(report.subject);
  if (pointer == nullptr) {
    // Other reports of an unknown pointer are used up without effect, such as the late release of
    // a finger that was cancelled and removed.
    const bool appears = report.kind == ReportKind::PointerPress ||
                         (report.kind == ReportKind::PointerMove && report.subject == Pointer::kMouse);
    if (!appears) return true;
    pointer = &_pointers.emplace_back(Pointer{.finger = report.subject, .position = report.value});
  }
  // Holds back moves as well, so in the frame of a press the pointer stays where the press began.
  if (HasChanged(*pointer)) return false;
  if (pointer->finger != _current.finger) {
    // The current pointer shows its release for a frame before another takes its place.
    const Pointer* current = FindPointer(_current.finger);
    if (current != nullptr && !current->IsPressed() && HasChanged(*current)) return false;
    // A second finger doesn't take over while the current one is pressed.
    if (current == nullptr || !current->IsPressed()) _current.finger = pointer->finger;
  }

  // Returns before the position is used, since a cancel carries none and would throw the pointer
  // to 0, 0.
  if (report.kind == ReportKind::PointerCancel) {
    if (pointer->IsPressed()) pointer->phase = PointerPhase::Cancelled;
    return true;
  }
  const Vector2 way = report.value - pointer->position;
  // Several moves in a frame add up: from x 10 to 13 to 11 gives 3 - 2 = 1.
  pointer->delta += way;
  pointer->position = report.value;
  if (report.kind == ReportKind::PointerPress) {
    if (!pointer->IsPressed()) pointer->phase = PointerPhase::Began;
  } else if (pointer->IsPressed()) {
    if (report.kind == ReportKind::PointerRelease) {
      pointer->phase = PointerPhase::Ended;
    } else if (way != Vector2{}) {
      pointer->phase = PointerPhase::Moved;
    }
  }
  return true;
}

bool Input::ApplyToKey(const Report& report) {
  const Key key = static_cast<Key>(report.subject);
  const bool press = report.kind == ReportKind::KeyPress;
  auto state = std::find_if(_keys.begin(), _keys.end(), [key](const KeyState& state) { return state.key == key; });
  if (state == _keys.end()) {
    // A key that isn't listed is up, so its release changes nothing.
    if (press) _keys.push_back({.key = key, .held = true, .pressed = true, .typed = true});
    return true;
  }
  if (press == state->held) {
    // Another press of a held key is a repeat: it counts as typed, not as pressed.
    state->typed |= press;
    return true;
  }
  if (state->pressed || state->released) return false;
  state->held = press;
  state->released = !press;
  state->pressed = state->typed = press;
  return true;
}

Pointer* Input::FindPointer(int finger) noexcept {
  const auto pointer =
      std::find_if(_pointers.begin(), _pointers.end(), [finger](const Pointer& p) { return p.finger == finger; });
  return pointer != _pointers.end() ? &*pointer : nullptr;
}

bool Input::WasAnythingPressed() const noexcept {
  return std::ranges::any_of(_keys, &KeyState::pressed) ||
         std::ranges::any_of(_pointers, [](const Pointer& p) { return p.phase == PointerPhase::Began; });
}

// The reference may point into _keys, so it is good only until the next Update changes that list.
const Input::KeyState& Input::StateOf(Key key) const noexcept {
  static constexpr KeyState kUp;
  const auto state = std::find_if(_keys.begin(), _keys.end(), [key](const KeyState& s) { return s.key == key; });
  return state != _keys.end() ? *state : kUp;
}

}  // namespace engine
