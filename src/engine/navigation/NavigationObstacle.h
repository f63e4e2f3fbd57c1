#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

// An upright box that agents don't walk through. It may move: then it pushes them aside. One that cuts takes the ground
// away where it has come to rest, so that paths lead around it.
class NavigationObstacle : public Component {
 public:
  static void Describe(TypeBuilder& type);

  Vector3 Center() const noexcept { return _center; }
  void SetCenter(Vector3 center) { _center = center; }
  Vector3 Size() const noexcept { return _size; }
  void SetSize(Vector3 size) { _size = size; }
  bool Cuts() const noexcept { return _cuts; }
  void SetCuts(bool on) { _cuts = on; }
  // There is no ground in it at present, or soon.
  bool IsHole() const noexcept { return _hole; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class NavigationWorld;
  Vector3 _center, _size = kOne;  // in the object's own axes
  bool _cuts = false;
  static constexpr uint32_t kNever = UINT32_MAX;
  bool _hole = false;
  uint32_t _revision = kNever;  // of the transform when it was last looked at
  double _movedAt = 0;
};

}  // namespace engine
