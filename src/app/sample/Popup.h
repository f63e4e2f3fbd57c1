#pragma once

#include "engine/input/InputAction.h"
#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/Component.h"

namespace engine {
class ClipPlayer;
}

namespace vantor {

// Comes with the clip of its object's player, and goes with the same one backwards. The back button closes it.
class Popup : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Open();
  void Close();
  bool IsOpen() const;
  engine::AuthoredEvent<> onOpen, onClose;

  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::ClipPlayer& Move(float speed);
  engine::Task<> Leave();
  bool _closing = false;
  engine::Ptr<engine::InputAction> _back;
};

}  // namespace vantor
