/*
 * Puts unbent copies of the piece along the spline, the first at its start and each further one a
 * set distance on, until the length or _maxTiles is used up.
 */
#include "world/track/SplineTilesMesh.h"

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"

namespace vantor {

void SplineTilesMesh::Describe(engine::TypeBuilder& type) {
  type.Class<SplineTilesMesh>()
      .Base<ASplineMesh>()
      .Field("_scale", &SplineTilesMesh::_scale)
      .Field("_distanceBetweenTiles", &SplineTilesMesh::_distanceBetweenTiles)
      .Field("_maxTiles", &SplineTilesMesh::_maxTiles);
}

void SplineTilesMesh::FillMesh(const engine::SplineCurves& spline, const engine::Mesh& piece) {
  if (_distanceBetweenTiles <= 0) return;
  // 10.5 m at a distance of 1 m give 11 tiles, the last at 10 m.
  const int count = std::min(CeilToInt(spline.Length() / _distanceBetweenTiles), _maxTiles);
  float part = 0;
  for (int i = 0; i < count; ++i) {
    const Place place = GetSplinePointData(spline, part, GetSplinePointDirection(spline, part));
    const auto matrix = engine::Matrix4::FromPose(place.position, place.rotation, _scale);
    // The same matrix for both ends keeps the piece from bending.
    InsertToMesh(piece, matrix, matrix);
    part = spline.FindAway(part, _distanceBetweenTiles);
  }
}

}  // namespace vantor
