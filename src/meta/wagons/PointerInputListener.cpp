/*
 * Turns two input actions, the pointer's press and its position, into events for down, move and
 * up. _isInputActive ties them together: it lets moves through only during a press and keeps
 * starts and ends in pairs.
 */
#include "meta/wagons/PointerInputListener.h"

#include "engine/input/InputAction.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::InputAction;
using engine::InputActionKind;

void PointerInputListener::Describe(engine::TypeBuilder& type) {
  type.Class<PointerInputListener>("Game.Meta.WagonsOrdering.PointerInputListener").Base<Component>();
}

void PointerInputListener::OnEnable() {
  // Each enabling makes new actions, so handlers don't pile up on old ones.
  _pointerPressAction = engine::New<InputAction>("PointerPress", InputActionKind::Button, "<Pointer>/press");
  _pointerPositionAction = engine::New<InputAction>("PointerPosition", InputActionKind::Value, "<Pointer>/position");
  _pointerPressAction->Started.Add(this, &PointerInputListener::OnInputStart);
  _pointerPressAction->Cancelled.Add(this, &PointerInputListener::OnInputEnd);
  _pointerPositionAction->Performed.Add(this, &PointerInputListener::OnInputMove);
  _pointerPressAction->Enable();
  _pointerPositionAction->Enable();
}

void PointerInputListener::OnDisable() {
  // Both actions are dropped only after they are disabled, so a handler that runs meanwhile can
  // still read the position.
  for (const auto& action : {_pointerPressAction, _pointerPositionAction}) action->Disable();
  _pointerPressAction = _pointerPositionAction = nullptr;
}

void PointerInputListener::OnInputStart(InputAction&) {
  // A second start during a press raises nothing.
  if (!std::exchange(_isInputActive, true)) PointerDown.Raise(_pointerPositionAction->Value());
}

void PointerInputListener::OnInputMove(InputAction&) {
  if (_isInputActive) PointerDownMoving.Raise(_pointerPositionAction->Value());
}

void PointerInputListener::OnInputEnd(InputAction&) {
  if (std::exchange(_isInputActive, false)) PointerUp.Raise(_pointerPositionAction->Value());
}

}  // namespace vantor
