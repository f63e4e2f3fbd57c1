/*
 * Finds out which components handle a kind of pointer event, and calls them. Both go through
 * Handle, which only asks when it gets no event, so finding a handler and sending to it follow the
 * same rules. FindPointerHandler walks up from an object to the nearest one that handles the kind,
 * and SendPointerEvent calls the handlers of one object without going up.
 */
#include "engine/interface/PointerEvents.h"

#include "engine/base/LogConsole.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

// The method passed in decides which interface the component is tested for.
template <class Handler>
bool Call(Component& component, void (Handler::*method)(PointerEvent&), PointerEvent* event) {
  auto* handler = dynamic_cast<Handler*>(&component);
  if (handler != nullptr && event != nullptr) (handler->*method)(*event);
  return handler != nullptr;
}

// Whether the component handles the kind; calls it when there's an event.
bool Handle(Component& component, PointerEventKind kind, PointerEvent* event) {
  if (auto* trigger = dynamic_cast<PointerTrigger*>(&component)) {
    const auto& listeners = trigger->On(kind);
    // A trigger without listeners for this kind doesn't count, so the search goes on to the
    // objects above.
    if (listeners.IsEmpty()) return false;
    if (event != nullptr) listeners.Raise(*event);
    return true;
  }
  switch (kind) {
    case PointerEventKind::Down:
      return Call(component, &IPointerDownHandler::OnPointerDown, event);
    case PointerEventKind::Up:
      return Call(component, &IPointerUpHandler::OnPointerUp, event);
    case PointerEventKind::Click:
      return Call(component, &IPointerClickHandler::OnPointerClick, event);
    case PointerEventKind::PrepareDrag:
      return Call(component, &IPrepareDragHandler::OnPrepareDrag, event);
    case PointerEventKind::BeginDrag:
      return Call(component, &IBeginDragHandler::OnBeginDrag, event);
    case PointerEventKind::Drag:
      return Call(component, &IDragHandler::OnDrag, event);
    case PointerEventKind::EndDrag:
      return Call(component, &IEndDragHandler::OnEndDrag, event);
    case PointerEventKind::Scroll:
      return Call(component, &IScrollHandler::OnScroll, event);
  }
  return false;
}

}  // namespace

void PointerTrigger::Describe(TypeBuilder& type) { type.Class<PointerTrigger>().Base<Component>(); }

bool SendPointerEvent(SceneObject& object, PointerEventKind kind, PointerEvent& event) {
  bool handled = false;
  // A copy, because handlers may add, remove or destroy components while the loop runs. For the
  // same reason each one is checked right before its turn.
  const std::vector<Ptr<Component>> components(object.Components().begin(), object.Components().end());
  for (const Ptr<Component>& component : components) {
    if (!component.IsAlive() || !component->IsActiveAndEnabled()) continue;
    try {
      // No short circuit here: later components get the event even if an earlier one handled it.
      handled |= Handle(*component, kind, &event);
    } catch (...) {
      // A handler that throws has still taken the event, and the others get their turn.
      handled = true;
      LogException(std::current_exception(), component->InstanceId());
    }
  }
  return handled;
}

Ref<SceneObject> FindPointerHandler(const Ref<SceneObject>& object, PointerEventKind kind) {
  if (!object) return {};
  for (const Transform* at = &object->Transform(); at != nullptr; at = at->Parent()) {
    for (Component* component : at->Owner().Components()) {
      if (component->IsActiveAndEnabled() && Handle(*component, kind, nullptr)) return Ref<SceneObject>(&at->Owner());
    }
  }
  return {};
}

}  // namespace engine
