#pragma once

#include "engine/splines/SplineContainer.h"
#include "railway/RailwaysData.h"

namespace vantor {

// Marks the spline of its object as a piece of the track.
class RailwaySegment : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The field, or the one of its own object.
  engine::Ref<engine::SplineContainer> SplineContainer() const;

 private:
  engine::Ref<engine::SplineContainer> _splineContainer;
};

// The active segments in an object, ordered by their places among their siblings; of a template, those that its copies
// will have.
std::vector<engine::Ref<RailwaySegment>> GetRailwaysSegmentsInObject(const engine::Ref<engine::SceneObject>& object);
// Their splines, where they are now.
RailwaysData GetRailwaysDataInObject(const engine::Ref<engine::SceneObject>& object);

}  // namespace vantor
