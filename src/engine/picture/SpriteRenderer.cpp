/*
 * Draws a sprite as a unit square stretched by the object's matrix. Draw takes the square's edges
 * into world space, leaves when the view doesn't see their box, and only then fills the material
 * and the five vectors of the drawn object.
 */
#include "engine/picture/SpriteRenderer.h"

#include "engine/picture/Drawing.h"
#include "engine/picture/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {
constexpr float kPixel = 0.01f;
}

void SpriteRenderer::Describe(TypeBuilder& type) {
  type.Class<SpriteRenderer>()
      .Base<Component>()
      .Field("sprite", &SpriteRenderer::_sprite)
      .Field("color", &SpriteRenderer::_color)
      .Field("order", &SpriteRenderer::_order);
}

void SpriteRenderer::Draw(View& view) const {
  if (!_sprite || _color.a <= 0) return;
  const Matrix4& world = Transform().LocalToWorld();
  const Vector2 size = _sprite->Size() * kPixel;
  const Vector3 middle = world.Point({}), x = world.Direction({size.x, 0}), y = world.Direction({0, size.y});
  const Vector3 z = world.Direction(kForward);
  // Half the box's extent on one axis: edges (0.7, 0.7) and (-0.7, 0.7) of a turned square reach
  // 0.7 from the middle.
  const auto reach = [](float a, float b) { return (std::abs(a) + std::abs(b)) / 2; };
  if (!view.Sees(Owner(), {middle, {reach(x.x, y.x), reach(x.y, y.y), reach(x.z, y.z)}})) return;
  _material->SetTexture("_MainTex", _sprite->GetTexture());
  _material->SetOrder(_order);
  Vector4* to = view.Add(UnitSquare(), *_material, 1, middle);
  const Rect region = _sprite->Uv();
  // These three are rows of the matrix, one for each world coordinate.
  to[0] = {x.x, y.x, z.x, middle.x};
  to[1] = {x.y, y.y, z.y, middle.y};
  to[2] = {x.z, y.z, z.z, middle.z};
  to[3] = {_color.r, _color.g, _color.b, _color.a};
  to[4] = {region.x, region.y, region.width, region.height};
}

}  // namespace engine
