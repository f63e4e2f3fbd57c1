#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Enum.h"

// What fingers and the mouse do to objects. A component that wants to hear of it implements one of the handlers:
//
//   class Bell : public Component, public IPointerClickHandler {
//     void OnPointerClick(PointerEvent& event) override { Ring(); }
//
// Each kind of event goes to the nearest object, at or above the one that was touched, that handles this kind. So a
// press reaches the button, and a drag that begins there the list around it.
namespace engine {

class Camera;

ENGINE_ENUM(PointerEventKind, Down, Up, Click, PrepareDrag, BeginDrag, Drag, EndDrag, Scroll);

// One object goes along with a press from its beginning to its end.
struct PointerEvent {
  int finger = 0;             // see Pointer
  Vector2 position;           // pixels from the screen's lower left corner
  Vector2 delta;              // since the last frame
  Vector2 pressPosition;      // where the press began
  Vector2 wheel;              // steps, for Scroll
  Ref<Camera> pressCamera;    // with which the touched object is seen; none on an overlay
  Ref<SceneObject> hit;       // what lies on top under the pointer now
  Ref<SceneObject> pressHit;  // what did when the press began
  bool isDragging = false;
  bool dragsAtOnce = false;  // set in PrepareDrag: a drag begins with the smallest movement
};

class IPointerDownHandler {
 public:
  virtual ~IPointerDownHandler() = default;
  virtual void OnPointerDown(PointerEvent& event) = 0;
};

// Goes to the object that got the press, wherever the pointer is; also when a drag of another one begins, and when
// pointers are switched off.
class IPointerUpHandler {
 public:
  virtual ~IPointerUpHandler() = default;
  virtual void OnPointerUp(PointerEvent& event) = 0;
};

// Comes after Up when the pointer was let go over the same object and nothing was dragged.
class IPointerClickHandler {
 public:
  virtual ~IPointerClickHandler() = default;
  virtual void OnPointerClick(PointerEvent& event) = 0;
};

// A press that may become a drag.
class IPrepareDragHandler {
 public:
  virtual ~IPrepareDragHandler() = default;
  virtual void OnPrepareDrag(PointerEvent& event) = 0;
};
class IBeginDragHandler {
 public:
  virtual ~IBeginDragHandler() = default;
  virtual void OnBeginDrag(PointerEvent& event) = 0;
};
// Comes in each frame in which the pointer moved. Only objects that handle it are dragged.
class IDragHandler {
 public:
  virtual ~IDragHandler() = default;
  virtual void OnDrag(PointerEvent& event) = 0;
};
class IEndDragHandler {
 public:
  virtual ~IEndDragHandler() = default;
  virtual void OnEndDrag(PointerEvent& event) = 0;
};

// The mouse wheel.
class IScrollHandler {
 public:
  virtual ~IScrollHandler() = default;
  virtual void OnScroll(PointerEvent& event) = 0;
};

// Handlers that code adds to an object.
class PointerTrigger : public Component {
 public:
  static void Describe(TypeBuilder& type);
  Event<void(PointerEvent&)>& On(PointerEventKind kind) { return _events[static_cast<size_t>(kind)]; }

 private:
  Event<void(PointerEvent&)> _events[8];
};

// Calls the handlers of an object itself, for instance to hand an event on. False when it has none for this kind.
bool SendPointerEvent(SceneObject& object, PointerEventKind kind, PointerEvent& event);
// The nearest object, this one or one above, with a handler for the kind.
Ref<SceneObject> FindPointerHandler(const Ref<SceneObject>& object, PointerEventKind kind);

}  // namespace engine
