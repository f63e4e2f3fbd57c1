/*
 * Effects that change a graphic's mesh, with copies laid behind it or with colours multiplied into
 * its vertices. A changed setting reaches the graphic through MarkChanged, and ModifyMesh works
 * with the fields as they are when it runs. GradientEffect first cuts the mesh where its keys need
 * corners, then asks At for the colour at each vertex.
 */
#include "engine/interface/MeshEffects.h"

#include <cmath>

#include "engine/interface/Graphic.h"
#include "engine/types/Describe.h"

namespace engine {

void MeshEffect::Describe(TypeBuilder& type) {
  type.Class<MeshEffect>().Base<Component>().AfterRead(&MeshEffect::MarkChanged);
}

void MeshEffect::MarkChanged() {
  if (const auto graphic = Get<Graphic>()) graphic->MarkChanged();
}

void Shadow::Describe(TypeBuilder& type) {
  type.Class<Shadow>().Base<MeshEffect>().Field("color", &Shadow::_color).Field("offset", &Shadow::_offset);
}

void Outline::Describe(TypeBuilder& type) { type.Class<Outline>().Base<Shadow>(); }

void Outline::ModifyMesh(GraphicMesh& mesh) {
  const auto [x, y] = Offset();
  // The four diagonals, so the offset's signs don't matter. With x or y at 0 they fall together in
  // pairs.
  mesh.AddBehind(std::array{Vector2{x, y}, Vector2{-x, y}, Vector2{x, -y}, Vector2{-x, -y}}, Color());
}

void GradientEffect::Describe(TypeBuilder& type) {
  type.Class<GradientEffect>()
      .Base<MeshEffect>()
      .Field("kind", &GradientEffect::_kind)
      .Field("first", &GradientEffect::_first)
      .Field("second", &GradientEffect::_second)
      .Field("angle", &GradientEffect::_angle)
      .Field("upperLeft", &GradientEffect::_upperLeft)
      .Field("upperRight", &GradientEffect::_upperRight)
      .Field("lowerRight", &GradientEffect::_lowerRight)
      .Field("lowerLeft", &GradientEffect::_lowerLeft)
      .Field("gradient", &GradientEffect::_gradient);
}

void GradientEffect::SetColors(Color first, Color second) {
  Set(_first, first);
  Set(_second, second);
}

void GradientEffect::SetCorners(Color upperLeft, Color upperRight, Color lowerRight, Color lowerLeft) {
  Set(_upperLeft, upperLeft);
  Set(_upperRight, upperRight);
  Set(_lowerRight, lowerRight);
  Set(_lowerLeft, lowerLeft);
}

Color GradientEffect::At(Vector2 place, Vector2 direction) const {
  if (_kind == GradientKind::Corner) {
    return Lerp(Lerp(_lowerLeft, _lowerRight, place.x), Lerp(_upperLeft, _upperRight, place.x), place.y);
  }
  // The direction has length 1, so reach is at least 0.5. It lets t run from 0 to 1 over the
  // rectangle at any angle: at 0 degrees the direction is (0, -1), and the upper edge gives 0.5 -
  // 0.5 / 1 = 0.
  const float reach = (std::abs(direction.x) + std::abs(direction.y)) / 2;
  const float t = Clamp01(0.5f + Dot(place - Vector2{0.5f, 0.5f}, direction) / (2 * reach));
  return _kind == GradientKind::Linear ? Lerp(_first, _second, t) : _gradient.Evaluate(t);
}

void GradientEffect::ModifyMesh(GraphicMesh& mesh) {
  const Rect rect = RectTransform()->Rect();
  // Both sizes are divisors below.
  if (rect.width <= 0 || rect.height <= 0) return;
  const float angle = _angle * kRadians;
  const Vector2 direction{std::sin(angle), -std::cos(angle)};
  if (_kind == GradientKind::ComplexLinear) {
    // Colours go evenly between the corners of triangles, so each key needs corners of its own.
    const Vector2 normal{direction.x / rect.width, direction.y / rect.height};
    // The scale of At, but for positions: at 90 degrees with x from 0 to 100, a key at 0.25 cuts
    // at 0.5 - 0.25 = 0.25, thus at x = 25.
    const float reach = std::abs(direction.x) + std::abs(direction.y), middle = Dot(rect.Center(), normal);
    const auto split = [&](const auto& keys) {
      for (const auto& key : keys) {
        if (key.time > 0 && key.time < 1) mesh.Split(normal, middle + (key.time - 0.5f) * reach);
      }
    };
    split(_gradient.Colors());
    split(_gradient.Alphas());
  }
  // After the cuts, so that their new corners are coloured too.
  for (InterfaceVertex& vertex : mesh.vertices) {
    const Vector2 place = vertex.position.XY() - rect.Min();
    vertex.color = PackColor(UnpackColor(vertex.color) * At({place.x / rect.width, place.y / rect.height}, direction));
  }
}

}  // namespace engine
