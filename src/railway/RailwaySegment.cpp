/*
 * Gathers the active track segments under a scene object and turns them into RailwaysData. A
 * depth-first walk collects them, a stable sort puts them in sibling order, and each one that has
 * a container gives its spline with its present world matrix.
 */
#include "railway/RailwaySegment.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Ref;

void RailwaySegment::Describe(engine::TypeBuilder& type) {
  type.Class<RailwaySegment>("RailwaysSystem.RailwaySegment")
      .Base<Component>()
      .Field("_splineContainer", &RailwaySegment::_splineContainer);
}

Ref<engine::SplineContainer> RailwaySegment::SplineContainer() const {
  return _splineContainer ? _splineContainer : Owner().Get<engine::SplineContainer>();
}

namespace {

void Collect(const engine::SceneObject& object, std::vector<Ref<RailwaySegment>>& segments) {
  if (!object.IsActiveSelf()) return;
  if (const auto segment = object.Get<RailwaySegment>()) segments.push_back(segment);
  for (const engine::Transform* child : object.Transform().Children()) Collect(child->Owner(), segments);
}

}  // namespace

std::vector<Ref<RailwaySegment>> GetRailwaysSegmentsInObject(const Ref<engine::SceneObject>& object) {
  std::vector<Ref<RailwaySegment>> segments;
  // An object outside a scene may pass although it doesn't count as active; Collect still drops it
  // if its own flag is off.
  if (object && (object->IsActive() || !object->Scene())) Collect(*object, segments);
  // The index counts within one parent, so segments of different parents can tie and then keep the
  // order of the walk: 0, 1 and 0 become 0, 0, 1.
  std::stable_sort(segments.begin(), segments.end(), [](const auto& a, const auto& b) {
    return a->Transform().SiblingIndex() < b->Transform().SiblingIndex();
  });
  return segments;
}

RailwaysData GetRailwaysDataInObject(const Ref<engine::SceneObject>& object) {
  RailwaysData data;
  for (const Ref<RailwaySegment>& segment : GetRailwaysSegmentsInObject(object)) {
    if (const auto container = segment->SplineContainer()) {
      data.Add({segment->Transform().LocalToWorld(), container->Spline()});
    }
  }
  return data;
}

}  // namespace vantor
