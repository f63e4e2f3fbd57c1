#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

namespace vantor {

// A wheel that rolls as far as it is moved. Its mesh stands upright, with the axle along x.
class WheelView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnEnable() override;
  void OnLateFrame() override;

 private:
  bool _reversed = false;
  engine::Ref<engine::MeshRenderer> _renderer;
  engine::Vector3 _previousPosition;
};

}  // namespace vantor
