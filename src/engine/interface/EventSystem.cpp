/*
 * Turns the pointers and the wheel of the input stage into events for objects on the canvases.
 * Update keeps one Press per finger: Begin finds the handlers for down, click and drag, Move
 * decides when a drag starts, and End sends what is left once the finger lifts or is cancelled.
 * The handlers found at the start stay with the press wherever the finger goes. The wheel has no
 * press and is sent after the pointers.
 */
#include "engine/interface/EventSystem.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/Graphic.h"
#include "engine/picture/Camera.h"
#include "engine/system/Device.h"

namespace engine {

namespace {

// Measured in inches so that a drag takes the same movement of the finger on any screen: at 200
// dpi it is 12 pixels.
constexpr float kDragInches = 0.06f;

}  // namespace

EventSystem& EventSystem::Current() { return App::Current().Static<EventSystem>(); }

EventSystem::EventSystem() {
  Input::Current();  // reads the devices before
  App::Current().On(Stage::Input, [this] { Update(); });
}

std::vector<PointerHit> EventSystem::FindAt(Vector2 point) const {
  std::vector<PointerHit> hits;
  const std::vector<Canvas*> canvases = Canvases::Current().Shown();
  // From the last canvas to the first. Begin, End and TurnWheel take hits[0] as what was touched,
  // so the order matters.
  for (size_t i = canvases.size(); i-- > 0;) {
    const Ref<Camera> camera = canvases[i]->Camera();
    const auto local = ScreenToLocal(canvases[i]->Transform(), point, camera.Get());
    if (!local) continue;
    Canvases::DrawingOf(*canvases[i]).FindAt(*local, [&](Graphic& graphic) {
      hits.push_back({Ref<SceneObject>(&graphic.Owner()), camera});
    });
  }
  return hits;
}

float EventSystem::DragThreshold() const { return Device::Current().screen.dpi * kDragInches; }

void EventSystem::Update() {
  for (const Pointer& pointer : Input::Current().Pointers()) {
    const auto found = std::find_if(_presses.begin(), _presses.end(), [&](const std::unique_ptr<Press>& press) {
      return press->event.finger == pointer.finger;
    });
    if (pointer.phase == PointerPhase::Began) {
      // A finger that begins anew before its last press ended starts afresh; the old press is
      // dropped without Up or EndDrag.
      if (found != _presses.end()) _presses.erase(found);
      Begin(pointer);
    } else if (found != _presses.end()) {
      Move(**found, pointer);
      if (pointer.IsPressed()) continue;
      // Taken out of the list first, so the press is no longer found there while End runs the
      // handlers, yet lives until they are done.
      const std::unique_ptr<Press> press = std::move(*found);
      _presses.erase(found);
      End(*press, pointer.phase == PointerPhase::Cancelled);
    }
  }
  TurnWheel();
}

void EventSystem::Begin(const Pointer& pointer) {
  Press& press = *_presses.emplace_back(std::make_unique<Press>());
  PointerEvent& event = press.event;
  event.finger = pointer.finger;
  event.position = event.pressPosition = pointer.position;
  const std::vector<PointerHit> hits = FindAt(pointer.position);
  if (!hits.empty()) {
    event.hit = event.pressHit = hits[0].object;
    event.pressCamera = hits[0].camera;
  }
  // Raised before the handlers are sought, and also when nothing was hit.
  Pressed.Raise(event);

  press.down = FindPointerHandler(event.hit, PointerEventKind::Down);
  press.click = FindPointerHandler(event.hit, PointerEventKind::Click);
  press.drag = FindPointerHandler(event.hit, PointerEventKind::Drag);
  if (press.down) SendPointerEvent(*press.down, PointerEventKind::Down, event);
  // An object that takes Up but not Down is sought after Down was sent, so it gets just the Up.
  if (!press.down) press.down = FindPointerHandler(event.hit, PointerEventKind::Up);
  // Sent before the finger moves, so a handler can still set dragsAtOnce, which Move reads.
  if (press.drag) SendPointerEvent(*press.drag, PointerEventKind::PrepareDrag, event);
}

void EventSystem::Move(Press& press, const Pointer& pointer) {
  PointerEvent& event = press.event;
  event.delta = pointer.position - event.position;
  event.position = pointer.position;
  if (event.delta == Vector2{} || !press.drag) return;
  if (!event.isDragging) {
    const float threshold = event.dragsAtOnce ? 0 : DragThreshold();
    // Measured from where the press began, so small steps add up. With a threshold of 12, a
    // distance of 12 is still no drag.
    if (Distance(event.position, event.pressPosition) <= threshold) return;
    event.isDragging = true;
    // A drag takes the place of the click. Another object that was pressed, such as a button in a
    // scrolled list, gets its Up now and is forgotten, so that End doesn't send a second one.
    press.click = nullptr;
    if (press.down && press.down != press.drag) {
      SendPointerEvent(*press.down, PointerEventKind::Up, event);
      press.down = nullptr;
    }
    if (press.drag) SendPointerEvent(*press.drag, PointerEventKind::BeginDrag, event);
  }
  if (press.drag) SendPointerEvent(*press.drag, PointerEventKind::Drag, event);
}

void EventSystem::End(Press& press, bool cancelled) {
  PointerEvent& event = press.event;
  // A cancelled press keeps its old hit. It still sends Up and EndDrag, but no click.
  if (!cancelled) {
    const std::vector<PointerHit> hits = FindAt(event.position);
    event.hit = hits.empty() ? Ref<SceneObject>() : hits[0].object;
  }
  // Settled before Up is sent, as its handler may change what lies under the finger. Handlers are
  // compared, not the objects hit, so press and release may fall on different parts that share
  // one.
  const bool clicked =
      !cancelled && press.click && FindPointerHandler(event.hit, PointerEventKind::Click) == press.click;
  if (press.down) SendPointerEvent(*press.down, PointerEventKind::Up, event);
  if (clicked && press.click) SendPointerEvent(*press.click, PointerEventKind::Click, event);
  if (event.isDragging && press.drag) SendPointerEvent(*press.drag, PointerEventKind::EndDrag, event);
}

void EventSystem::TurnWheel() {
  const Input& input = Input::Current();
  if (input.Wheel() == Vector2{}) return;
  PointerEvent event;
  event.finger = Pointer::kMouse;
  event.position = event.pressPosition = input.CurrentPointer().position;
  event.wheel = input.Wheel();
  const std::vector<PointerHit> hits = FindAt(event.position);
  if (hits.empty()) return;
  event.hit = event.pressHit = hits[0].object;
  event.pressCamera = hits[0].camera;
  if (const auto handler = FindPointerHandler(event.hit, PointerEventKind::Scroll)) {
    SendPointerEvent(*handler, PointerEventKind::Scroll, event);
  }
}

}  // namespace engine
