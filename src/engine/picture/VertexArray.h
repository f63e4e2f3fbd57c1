#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/base/Shared.h"

namespace engine {

class Graphics;

// Vertices and indices on the graphics card. They go with this object.
class VertexArray {
 public:
  VertexArray() = default;
  ~VertexArray();
  VertexArray(const VertexArray&) = delete;
  VertexArray& operator=(const VertexArray&) = delete;

  // True the first time: then the caller says how a vertex is laid out.
  bool Bind(Graphics& graphics);

  // These are for a bound one. `changes` tells that it is filled often.
  void Fill(const void* vertices, size_t vertexBytes, const void* indices, size_t indexBytes, bool changes);
  void Replace(const void* vertices, size_t offset, size_t bytes);

 private:
  Ref<Graphics> _graphics;
  uint32_t _array = 0, _vertexBuffer = 0, _indexBuffer = 0;
};

}  // namespace engine
