#pragma once

#include <vector>

#include "engine/picture/InterfaceBatch.h"

namespace engine {

class RenderContext;

// Draws what canvases in the world show. There can be hundreds of small ones, such as bars over heads: those that
// follow each other go into one batch together.
class WorldBatch {
 public:
  void Begin(const Matrix4& viewProjection) { _viewProjection = viewProjection; }
  void Add(const RenderContext& context, InterfaceBatch& batch, const Matrix4& toWorld);
  void End(const RenderContext& context);

 private:
  struct Part {
    InterfaceBatch* batch;
    Matrix4 toWorld;
  };
  void Append(const Part& part);

  Matrix4 _viewProjection;
  std::vector<Part> _parts;
  Ptr<InterfaceBatch> _together = New<InterfaceBatch>();
};

}  // namespace engine
