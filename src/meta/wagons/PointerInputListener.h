#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class InputAction;
}

namespace vantor {

// Tells of one press at a time, with its place on the screen in pixels. One that is cancelled, such as by the loss of
// the focus, ends like any other.
class PointerInputListener : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Event<void(engine::Vector2)> PointerDown, PointerDownMoving, PointerUp;

  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnInputStart(engine::InputAction&);
  void OnInputMove(engine::InputAction&);
  void OnInputEnd(engine::InputAction&);

  bool _isInputActive = false;
  engine::Ptr<engine::InputAction> _pointerPressAction, _pointerPositionAction;
};

}  // namespace vantor
