/*
 * Collects the triangles of a graphic and reshapes them afterwards. Vertices, indices and parts
 * belong together: a part begins at a position in the indices, so whatever drops or adds triangles
 * in the middle must move the parts too, which Rebuild does. Split parts triangles along a line,
 * and Cut builds on it to drop one side.
 */
#include "engine/interface/GraphicMesh.h"

#include <algorithm>

#include "engine/picture/Texture.h"

namespace engine {

void GraphicMesh::Clear() {
  vertices.clear();
  indices.clear();
  parts.clear();
}

void GraphicMesh::AddRect(const Rect& place, Color color, const Rect& uv) {
  const auto first = static_cast<uint32_t>(vertices.size());
  const uint32_t packed = PackColor(color);
  // Round the rectangle from its minimum corner, so that the two triangles below share the
  // diagonal from the first corner to the third.
  for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
    const Vector2 at = uv.Min() + uv.Size() * corner;
    vertices.push_back({place.Min() + place.Size() * corner, packed, {at.x, at.y, 0, 0}, {}, {}});
  }
  AddTriangle(first, first + 1, first + 2);
  AddTriangle(first, first + 2, first + 3);
}

void GraphicMesh::AddRect(const Rect& place, Color color) {
  AddRect(place, color, {0, 0, 1, 1});
  // The mark goes to the four corners that were just added, at the end of the list.
  for (size_t i = vertices.size() - 4; i < vertices.size(); ++i) vertices[i].uv0.w = InterfaceVertex::kPlain;
}

// What is drawn later lies on top, so the mesh is emptied and filled again with the shifted copies
// first and the original last. One rectangle with two offsets becomes 12 vertices, of which the
// last 4 are the original.
void GraphicMesh::AddBehind(std::span<const Vector2> offsets, Color color) {
  const GraphicMesh front = std::exchange(*this, {});
  vertices.reserve(front.vertices.size() * (offsets.size() + 1));
  indices.reserve(front.indices.size() * (offsets.size() + 1));
  const auto add = [&] {
    const size_t firstVertex = vertices.size(), firstIndex = indices.size();
    vertices.insert(vertices.end(), front.vertices.begin(), front.vertices.end());
    for (const uint32_t index : front.indices) indices.push_back(index + static_cast<uint32_t>(firstVertex));
    for (const Part& part : front.parts) parts.push_back({part.firstIndex + firstIndex, part.picture, part.glyphs});
    return std::span(vertices).subspan(firstVertex);
  };
  for (const Vector2 offset : offsets) {
    for (InterfaceVertex& vertex : add()) {
      vertex.position = vertex.position + Vector3(offset);
      // The alphas are multiplied: a corner at 0.5 with a colour at 0.5 gives 0.25, so faded
      // corners have faded copies.
      vertex.color = PackColor(color.WithAlpha(color.a * UnpackColor(vertex.color).a));
    }
  }
  add();
}

// --- lines through the triangles ---

namespace {

// Corners closer to a line than this count as lying on it, which keeps slivers from being cut off.
constexpr float kNearLine = 1e-3f;

InterfaceVertex Between(const InterfaceVertex& a, const InterfaceVertex& b, float t) {
  InterfaceVertex result = a;
  result.position = Lerp(a.position, b.position, t);
  result.color = a.color == b.color ? a.color : PackColor(Lerp(UnpackColor(a.color), UnpackColor(b.color), t));
  result.uv0 = Lerp(a.uv0, b.uv0, t);
  result.uv0.w = a.uv0.w;  // the kind of triangle
  result.uv1 = Lerp(a.uv1, b.uv1, t);
  result.uv2 = Lerp(a.uv2, b.uv2, t);
  return result;
}

}  // namespace

// Calls the function with each triangle; it adds those that take its place.
template <class F>
void GraphicMesh::Rebuild(F&& function) {
  // The function gets corners from the old list while it adds to the new one, so it can add none,
  // one or several triangles. Parts are expected in ascending order: each moves to where its first
  // old triangle now begins. If parts begin at 0 and 6 and one triangle of the first is dropped,
  // the second begins at 3.
  const std::vector<uint32_t> old = std::exchange(indices, {});
  indices.reserve(old.size());
  size_t next = 0;
  for (size_t i = 0; i < old.size(); i += 3) {
    while (next < parts.size() && parts[next].firstIndex <= i) parts[next++].firstIndex = indices.size();
    function(&old[i]);
  }
  while (next < parts.size()) parts[next++].firstIndex = indices.size();
}

void GraphicMesh::Split(Vector2 normal, float distance) {
  const auto side = [&](uint32_t vertex) { return Dot(vertices[vertex].position.XY(), normal) - distance; };
  Rebuild([&](const uint32_t* corners) {
    const float sides[] = {side(corners[0]), side(corners[1]), side(corners[2])};
    const auto [low, high] = std::minmax({sides[0], sides[1], sides[2]});
    // Wholly on one side, or just touching the line: the triangle stays as it is.
    if (low > -kNearLine || high < kNearLine) return AddTriangle(corners[0], corners[1], corners[2]);
    // The corner that is alone on its side first.
    int alone = 0;
    for (int i = 0; i < 3; ++i) {
      if ((sides[i] > 0) != (sides[(i + 1) % 3] > 0) && (sides[i] > 0) != (sides[(i + 2) % 3] > 0)) alone = i;
    }
    // Taking the others in turn from the lone corner keeps the direction in which the triangle
    // runs round.
    const uint32_t a = corners[alone], b = corners[(alone + 1) % 3], c = corners[(alone + 2) % 3];
    const auto cross = [&](uint32_t other) {
      const float from = side(a);
      // The share of the way to the crossing: with distances 3 and -1 it is 3 / (3 + 1) = 0.75.
      vertices.push_back(Between(vertices[a], vertices[other], from / (from - side(other))));
      return static_cast<uint32_t>(vertices.size() - 1);
    };
    const uint32_t ab = cross(b), ac = cross(c);
    // The tip at the lone corner, then the four-sided rest as two triangles.
    AddTriangle(a, ab, ac);
    AddTriangle(ab, b, c);
    AddTriangle(ab, c, ac);
  });
}

void GraphicMesh::Cut(Vector2 normal, float distance) {
  Split(normal, distance);
  // After the split no triangle crosses the line by more than the tolerance, so its middle tells
  // the side. Vertices that nothing uses any more stay in the list.
  Rebuild([&](const uint32_t* corners) {
    Vector2 middle;
    for (int i = 0; i < 3; ++i) middle += vertices[corners[i]].position.XY() / 3;
    if (Dot(middle, normal) <= distance) AddTriangle(corners[0], corners[1], corners[2]);
  });
}

}  // namespace engine
