/*
 * Registers the railway types and a content check that reports segments without a spline or with a
 * stretch turned upside down.
 */
#include "engine/content/ContentChecks.h"
#include "engine/scene/Transform.h"
#include "railway/RailwaySegment.h"
#include "railway/RailwaysController.h"

namespace vantor {

namespace {

// Wagons would hang below such a track.
void CheckSegment(const RailwaySegment& segment, const engine::ContentChecks::Tell& tell) {
  constexpr float kStep = 2;
  const auto container = segment.SplineContainer();
  if (!container) return tell("There is no spline.");
  const engine::Ptr<const engine::SplineCurves> curves = container->Curves();
  const engine::Matrix4& toWorld = segment.Transform().LocalToWorld();
  // Up takes a share of the length, not a distance: a length of 5 is probed at 0, 0.4 and 0.8.
  // With no length the loop doesn't run, so nothing is divided by zero.
  for (float way = 0; way < curves->Length(); way += kStep) {
    if (toWorld.Direction(curves->Up(way / curves->Length())).y < 0) {
      return tell("Broken segment detected: its upper side points down.");
    }
  }
}

}  // namespace

void RegisterRailwayTypes() {
  engine::TypeRegistry::Current().Add<RailwaySegment, RailwaysController>();
  engine::ContentChecks::Current().Add(&CheckSegment);
}

}  // namespace vantor
