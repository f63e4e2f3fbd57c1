#pragma once

#include "world/track/ASplineMesh.h"

namespace vantor {

// A band without gaps: the piece, which reaches from x = -1 to 1, is stretched and bent from point to point.
class SplineDeformedMesh : public ASplineMesh {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  void FillMesh(const engine::SplineCurves& spline, const engine::Mesh& piece) override;

  // Straight stretches have fewer points: one comes where the direction has turned by so many degrees.
  float _maxPointsPerUnit = 1;
  float _addPointAngleThreshold = 0;
};

}  // namespace vantor
