#pragma once

#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/Component.h"

namespace vantor {

// Tells when the pointer is let go, anywhere: over a rectangle of the interface, or elsewhere.
class PointerUpEventListener : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::AuthoredEvent<> _onPointerUp, _onPointerUpOutside;

  void OnEnable() override;
  void OnDisable() override { _listening.Dispose(); }

 private:
  void OnInput();
  bool IsOverBody(engine::Vector2 point) const;

  engine::Ref<engine::RectTransform> _body;
  engine::Subscription _listening;
};

}  // namespace vantor
