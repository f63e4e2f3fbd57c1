#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/interface/PointerEvents.h"

namespace engine {

struct Pointer;

// A graphic that lies under a point of the screen.
struct PointerHit {
  Ref<SceneObject> object;
  Ref<Camera> camera;  // with which it is seen; none on an overlay
};

// Turns what pointers do into events of objects, in the input stage of each frame.
class EventSystem {
 public:
  static EventSystem& Current();
  EventSystem();

  // The graphics under a point that take pointers, the topmost first.
  std::vector<PointerHit> FindAt(Vector2 point) const;

  // How far a pointer moves before it drags, in pixels of this screen.
  float DragThreshold() const;

  // A press has begun, wherever; before its events. Things that close when something else is touched listen to it.
  Event<void(PointerEvent&)> Pressed;

 private:
  struct Press {
    PointerEvent event;
    Ref<SceneObject> down;   // gets Up
    Ref<SceneObject> click;  // gets Click, unless something is dragged
    Ref<SceneObject> drag;
  };
  void Update();
  void Begin(const Pointer& pointer);
  void Move(Press& press, const Pointer& pointer);
  void End(Press& press, bool cancelled);
  void TurnWheel();

  std::vector<std::unique_ptr<Press>> _presses;
};

}  // namespace engine
