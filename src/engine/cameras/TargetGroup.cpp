/*
 * Puts a group's object at the weighted mean of its targets' positions, then measures how far the
 * group reaches from there; the second pass needs the middle that the first one finds.
 */
#include "engine/cameras/TargetGroup.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/types/Describe.h"

namespace engine {

void GroupTarget::Describe(TypeBuilder& type) {
  type.Class<GroupTarget>()
      .Field("target", &GroupTarget::target)
      .Field("weight", &GroupTarget::weight)
      .Field("radius", &GroupTarget::radius);
}

void TargetGroup::Describe(TypeBuilder& type) {
  type.Class<TargetGroup>().Base<Component>().Field("targets", &TargetGroup::targets).Single();
}

void TargetGroup::Gather() {
  Vector3 sum;
  float weight = 0;
  const auto counts = [](const GroupTarget& at) { return at.target && at.weight > 0; };
  for (const GroupTarget& at : targets) {
    if (!counts(at)) continue;
    sum += at.target->Position() * at.weight;
    weight += at.weight;
  }
  // Keeps the division below from a zero weight, and leaves the last radius as it was along with
  // the position.
  if (weight <= 0) return;
  const Vector3 middle = sum / weight;
  _radius = 0;
  for (const GroupTarget& at : targets) {
    if (counts(at)) _radius = std::max(_radius, Distance(at.target->Position(), middle) + at.radius);
  }
  Transform().SetPosition(middle);
}

}  // namespace engine
