#pragma once

#include "engine/scene/Component.h"

namespace engine {

struct GroupTarget {
  static void Describe(TypeBuilder& type);

  Ref<engine::Transform> target;
  float weight = 1;
  float radius = 0;
};

// Stands for several things at once: a virtual camera that follows it has its object in their middle, by their weights.
class TargetGroup : public Component {
 public:
  static void Describe(TypeBuilder& type);

  std::vector<GroupTarget> targets;

  // Moves its object there. Where nothing has any weight it stays. Cameras call it before they look.
  void Gather();
  // The distance from there to the farthest end of what has any weight.
  float Radius() const noexcept { return _radius; }

 private:
  float _radius = 0;
};

}  // namespace engine
