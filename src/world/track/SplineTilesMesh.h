#pragma once

#include "world/track/ASplineMesh.h"

namespace vantor {

// The piece again and again, at even distances.
class SplineTilesMesh : public ASplineMesh {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  void FillMesh(const engine::SplineCurves& spline, const engine::Mesh& piece) override;

  engine::Vector3 _scale = engine::kOne;
  float _distanceBetweenTiles = 1;
  int _maxTiles = 100;
};

}  // namespace vantor
