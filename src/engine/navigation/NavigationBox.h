#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

// A box that navigation surfaces are built from, though nobody sees it: ground, or something in the way.
class NavigationBox : public Component {
 public:
  static void Describe(TypeBuilder& type);

  Vector3 Center() const noexcept { return _center; }
  void SetCenter(Vector3 center) { _center = center; }
  Vector3 Size() const noexcept { return _size; }
  void SetSize(Vector3 size) { _size = size; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  Vector3 _center, _size = kOne;  // in the object's own axes
};

}  // namespace engine
