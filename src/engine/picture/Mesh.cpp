/*
 * Keeps triangle lists in memory and draws them with OpenGL ES, many instances at a time. Setters
 * leave the graphics card alone and set `_changed`; the next Draw uploads everything once before
 * it draws. Vertices have to be set before triangles, since SetTriangles checks indices against
 * them. Attributes 0 to 3 come from the mesh's own buffer, those from 4 on from the buffer of the
 * instances.
 */
#include "engine/picture/Mesh.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>

#include "engine/base/Error.h"
#include "engine/picture/Graphics.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

struct Vertex {
  Vector3 position;
  uint32_t normal;  // three signed numbers of 10 bits
  Vector2 uv;
  uint32_t color;
};

// Attributes 4 to 6 are the world matrix's rows, and the material's numbers start at 7.
constexpr GLuint kWorldRow = 4, kNumbers = 7;

uint32_t PackNormal(Vector3 normal) {
  const auto pack = [](float value) {
    // The mask cuts a negative number to its 10 bits, so it doesn't spill into its neighbours: -1
    // becomes -511, stored as 513.
    return static_cast<uint32_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 511)) & 0x3ff;
  };
  return pack(normal.x) | pack(normal.y) << 10 | pack(normal.z) << 20;
}

void SetAttribute(GLuint index, GLint size, GLenum type, bool normalized, size_t stride, size_t offset) {
  glVertexAttribPointer(index, size, type, normalized, static_cast<GLsizei>(stride),
                        reinterpret_cast<const void*>(offset));
}

}  // namespace

void Mesh::Describe(TypeBuilder& type) { type.Class<Mesh>().Base<DataAsset>(); }

void Mesh::Clear() {
  for (auto* list : {&_vertices, &_normals}) list->clear();
  _uvs.clear();
  _colors.clear();
  _triangles.clear();
  _bounds = {};
  ++_revision;
  _changed = true;
}

void Mesh::SetVertices(std::vector<Vector3> vertices) {
  _vertices = std::move(vertices);
  ++_revision;
  _changed = true;
  const int count = static_cast<int>(_vertices.size());
  // With three vertices left, 0 1 2 0 2 3 keeps just its first triangle, so that no index is left
  // without a vertex.
  if (std::any_of(_triangles.begin(), _triangles.end(), [count](int index) { return index >= count; })) {
    std::vector<int> left;
    for (size_t i = 0; i + 2 < _triangles.size(); i += 3) {
      if (std::max({_triangles[i], _triangles[i + 1], _triangles[i + 2]}) < count) {
        left.insert(left.end(), {_triangles[i], _triangles[i + 1], _triangles[i + 2]});
      }
    }
    _triangles = std::move(left);
  }
  _bounds = _vertices.empty() ? Bounds{} : Bounds{_vertices.front(), {}};
  if (_vertices.empty()) return;
  Vector3 min = _vertices.front(), max = min;
  for (const Vector3 v : _vertices) {
    min = {std::min(min.x, v.x), std::min(min.y, v.y), std::min(min.z, v.z)};
    max = {std::max(max.x, v.x), std::max(max.y, v.y), std::max(max.z, v.z)};
  }
  // Middle and half size: corners (0, 0, 0) and (2, 4, 0) give (1, 2, 0) for both.
  _bounds = {(min + max) / 2, (max - min) / 2};
}

void Mesh::SetTriangles(std::vector<int> triangles) {
  if (triangles.size() % 3 != 0) throw ArgumentError("A triangle has three corners.", "triangles");
  const int count = static_cast<int>(_vertices.size());
  if (std::any_of(triangles.begin(), triangles.end(), [count](int index) { return index < 0 || index >= count; })) {
    throw ArgumentOutOfRangeError("triangles", "A triangle names a vertex that doesn't exist.");
  }
  _triangles = std::move(triangles);
  ++_revision;
  _changed = true;
}

void Mesh::Upload(Graphics& graphics) {
  _changed = false;
  if (_array.Bind(graphics)) {
    SetAttribute(0, 3, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, position));
    SetAttribute(1, 4, GL_INT_2_10_10_10_REV, true, sizeof(Vertex), offsetof(Vertex, normal));
    SetAttribute(2, 2, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, uv));
    SetAttribute(3, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), offsetof(Vertex, color));
    for (GLuint i = 0; i < kNumbers; ++i) glEnableVertexAttribArray(i);
    // These advance once per instance instead of once per vertex. All up to 15 are set here, so
    // Draw has only to switch them on or off.
    for (GLuint i = kWorldRow; i < 16; ++i) glVertexAttribDivisor(i, 1);
  }
  std::vector<Vertex> vertices(_vertices.size());
  for (size_t i = 0; i < vertices.size(); ++i) {
    // A list shorter than the vertices is filled up with defaults rather than refused.
    vertices[i] = {_vertices[i], PackNormal(i < _normals.size() ? _normals[i] : kUp),
                   i < _uvs.size() ? _uvs[i] : Vector2{}, i < _colors.size() ? PackColor(_colors[i]) : 0xffffffff};
  }
  _array.Fill(vertices.data(), vertices.size() * sizeof(Vertex), _triangles.data(),
              _triangles.size() * sizeof(uint32_t), false);
  _indexCount = static_cast<int>(_triangles.size());
}

void Mesh::Draw(Graphics& graphics, const Instances& instances) {
  if (_changed) Upload(graphics);
  // Asked after the upload, which sets `_indexCount`.
  if (_indexCount == 0 || instances.count == 0) return;
  _array.Bind(graphics);
  // The vertex array remembers what is switched on, so only the difference to the last draw is
  // changed: going from 2 numbers to 4 switches on attributes 9 and 10.
  for (; _numbers < instances.numbers; ++_numbers) {
    glEnableVertexAttribArray(kNumbers + static_cast<GLuint>(_numbers));
  }
  while (_numbers > instances.numbers) glDisableVertexAttribArray(kNumbers + static_cast<GLuint>(--_numbers));
  // glVertexAttribPointer takes the buffer bound at that moment, so this comes first.
  glBindBuffer(GL_ARRAY_BUFFER, instances.buffer);
  // With 2 numbers an instance has 5 rows, a stride of 80 bytes.
  const size_t rows = kNumbers - kWorldRow + instances.numbers;
  for (size_t i = 0; i < rows; ++i) {
    SetAttribute(kWorldRow + static_cast<GLuint>(i), 4, GL_FLOAT, false, rows * sizeof(Vector4),
                 instances.offset + i * sizeof(Vector4));
  }
  glDrawElementsInstanced(GL_TRIANGLES, _indexCount, GL_UNSIGNED_INT, nullptr, instances.count);
  ++graphics.Counters().draws;
  graphics.Counters().triangles += _indexCount / 3 * instances.count;
}

}  // namespace engine
