/*
 * Walks along the spline in even steps and lays one stretched copy of the piece between every two
 * points it keeps, so that each copy begins where the one before ended.
 */
#include "world/track/SplineDeformedMesh.h"

#include <cmath>

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"

namespace vantor {

void SplineDeformedMesh::Describe(engine::TypeBuilder& type) {
  type.Class<SplineDeformedMesh>()
      .Base<ASplineMesh>()
      .Field("_maxPointsPerUnit", &SplineDeformedMesh::_maxPointsPerUnit)
      .Field("_addPointAngleThreshold", &SplineDeformedMesh::_addPointAngleThreshold);
}

void SplineDeformedMesh::FillMesh(const engine::SplineCurves& spline, const engine::Mesh& piece) {
  // Its two ends come to lie on the points.
  const auto moved = [](const Place& place, float x) {
    // The shift is turned along with the piece: 1 puts its end at x = -1 on the point, -1 the end
    // at x = 1.
    return engine::Matrix4::FromPose(place.position + place.rotation * engine::Vector3(x, 0, 0), place.rotation,
                                     engine::kOne);
  };
  engine::Vector3 lastDirection = GetSplinePointDirection(spline, 0);
  Place start = GetSplinePointData(spline, 0, lastDirection);
  const int points = CeilToInt(spline.Length() * std::max(_maxPointsPerUnit, 0.01f));
  for (int i = 1; i < points; ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(points - 1);
    const engine::Vector3 direction = GetSplinePointDirection(spline, part);
    // Compared with the last kept point, so slow bends add up. The last point is kept whatever its
    // angle, or the band would end early.
    if (i < points - 1 && AngleBetween(lastDirection, direction) < _addPointAngleThreshold) continue;
    const Place end = GetSplinePointData(spline, part, direction);
    InsertToMesh(piece, moved(start, 1), moved(end, -1));
    start = end;
    lastDirection = direction;
  }
}

}  // namespace vantor
