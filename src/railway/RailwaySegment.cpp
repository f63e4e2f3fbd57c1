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

std::vector<Ref<RailwaySegment>> GetRailwaysSegmentsInObject(const Ref<engine::SceneObject>& object) {
  std::vector<Ref<RailwaySegment>> segments;
  if (!object) return segments;
  object->ForEachInTree([&](engine::SceneObject& each) {
    const Ref<RailwaySegment> segment = each.IsActive() ? each.Get<RailwaySegment>() : Ref<RailwaySegment>();
    if (segment) segments.push_back(segment);
  });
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
