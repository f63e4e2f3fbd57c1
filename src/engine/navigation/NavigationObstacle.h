#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

// An upright box that moves, and pushes agents aside.
class NavigationObstacle : public Component {
 public:
  static void Describe(TypeBuilder& type);

  Vector3 Center() const noexcept { return _center; }
  Vector3 Size() const noexcept { return _size; }
  void SetSize(Vector3 size) { _size = size; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  Vector3 _center, _size = kOne;  // in the object's own axes
};

}  // namespace engine
