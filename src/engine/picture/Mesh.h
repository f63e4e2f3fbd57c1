#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"
#include "engine/content/DataAsset.h"
#include "engine/picture/VertexArray.h"

namespace engine {

class Graphics;

// Triangles with their normals, texture coordinates and colours. The front of a triangle is where its corners go
// clockwise. Lists other than the vertices may be empty; shaders then read up, (0, 0) and white.
class Mesh : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  Mesh() = default;

  void Clear();
  // New vertices drop triangles that lie outside of them.
  void SetVertices(std::vector<Vector3> vertices);
  void SetNormals(std::vector<Vector3> normals) { Change(_normals, std::move(normals)); }
  void SetUvs(std::vector<Vector2> uvs) { Change(_uvs, std::move(uvs)); }
  void SetColors(std::vector<Color> colors) { Change(_colors, std::move(colors)); }
  // Three indices for each. Throws ArgumentOutOfRangeError when one names no vertex.
  void SetTriangles(std::vector<int> triangles);

  const std::vector<Vector3>& Vertices() const noexcept { return _vertices; }
  const std::vector<Vector3>& Normals() const noexcept { return _normals; }
  const std::vector<Vector2>& Uvs() const noexcept { return _uvs; }
  const std::vector<Color>& Colors() const noexcept { return _colors; }
  const std::vector<int>& Triangles() const noexcept { return _triangles; }
  const Bounds& LocalBounds() const noexcept { return _bounds; }
  // Rises whenever the vertices or triangles have changed.
  uint32_t Revision() const noexcept { return _revision; }

  // Where the data of drawn objects stands: three rows of the world matrix and the material's numbers for each.
  struct Instances {
    uint32_t buffer = 0;
    size_t offset = 0;
    size_t numbers = 0;
    int count = 0;
  };
  // For drawing: all instances in one call with the current program.
  void Draw(Graphics& graphics, const Instances& instances);

 private:
  template <class T>
  void Change(std::vector<T>& list, std::vector<T> value) {
    list = std::move(value);
    _changed = true;
  }
  void Upload(Graphics& graphics);

  std::vector<Vector3> _vertices, _normals;
  std::vector<Vector2> _uvs;
  std::vector<Color> _colors;
  std::vector<int> _triangles;
  Bounds _bounds;
  bool _changed = true;
  uint32_t _revision = 0;

  VertexArray _array;
  int _indexCount = 0;
  size_t _numbers = 0;  // how many are switched on in the vertex array
};

}  // namespace engine
