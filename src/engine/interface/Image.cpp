/*
 * Draws sprites and textures as rectangles. Image first finds the area of the picture, fills it
 * with one rectangle or, for a sprite with a border, up to nine, and at last cuts off what the
 * fill amount leaves out. Setters skip equal values and mark the mesh; a new sprite also marks the
 * layout, because the preferred size comes from it.
 */
#include "engine/interface/Image.h"

#include <algorithm>
#include <array>

#include "engine/interface/GraphicMesh.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

void Image::Describe(TypeBuilder& type) {
  type.Class<Image>()
      .Base<Graphic>()
      .Field("sprite", &Image::_sprite)
      .Field("fillAmount", &Image::_fillAmount)
      .Field("fillDirection", &Image::_fillDirection)
      .Field("preserveAspect", &Image::_preserveAspect);
}

void Image::SetSprite(Ptr<engine::Sprite> sprite) {
  if (sprite == _sprite) return;
  _sprite = std::move(sprite);
  MarkChanged();
  MarkForLayout(*this);
}

Ptr<Texture> Image::MainTexture() const { return _sprite ? _sprite->GetTexture() : Ptr<Texture>(); }

void Image::SetFillAmount(float amount) {
  // Clamped before it is compared, so setting 1.5 on a full image changes nothing.
  amount = Clamp01(amount);
  if (amount == _fillAmount) return;
  _fillAmount = amount;
  MarkChanged();
}

void Image::SetFillDirection(engine::FillDirection direction) {
  if (direction == _fillDirection) return;
  _fillDirection = direction;
  MarkChanged();
}

void Image::SetPreservesAspect(bool preserves) {
  if (preserves == _preserveAspect) return;
  _preserveAspect = preserves;
  MarkChanged();
}

LayoutSize Image::GetLayoutSize(Axis axis) const { return {.preferred = _sprite ? Along(_sprite->Size(), axis) : 0}; }

Rect Image::DrawnArea() const {
  const engine::RectTransform& transform = *RectTransform();
  Rect area = transform.Rect();
  // A sprite with a border is meant to be stretched, so its proportions are not kept.
  if (!_preserveAspect || !_sprite || _sprite->HasBorder()) return area;
  const Vector2 size = _sprite->Size();
  // Keeps the divisions below from dividing by zero.
  if (size.x <= 0 || size.y <= 0) return area;
  // The smaller scale fits both ways. A sprite of 50 x 50 in an area of 200 x 100 gets min(4, 2) =
  // 2 and becomes 100 x 100. The 100 units left over are shared by the pivot: at 0.5 the picture
  // moves 50 to the right.
  const float scale = std::min(area.width / size.x, area.height / size.y);
  const Vector2 left = area.Size() - size * scale, pivot = transform.Pivot();
  return {area.x + left.x * pivot.x, area.y + left.y * pivot.y, size.x * scale, size.y * scale};
}

void Image::DrawSliced(GraphicMesh& mesh, const Rect& area) const {
  // Borders keep their size until they meet in the middle.
  const Vector4 border = _sprite->Border();
  const Vector2 size = _sprite->Size();
  const Rect uv = _sprite->Uv();
  // The four lines between which three strips lie. Borders of 20 and 20 on a length of 30 are
  // scaled by 0.75 to 15 and 15, and the middle strip vanishes.
  const auto stops = [](float begin, float length, float first, float last) {
    const float scale = first + last > length && first + last > 0 ? length / (first + last) : 1;
    return std::array{begin, begin + first * scale, begin + length - last * scale, begin + length};
  };
  const auto x = stops(area.x, area.width, border.x, border.z), y = stops(area.y, area.height, border.y, border.w);
  // The same lines in the texture, with the border as a share of the sprite: 10 of 100 units in a
  // sprite that takes 0.5 of the texture's width are 0.05.
  const auto u = stops(uv.x, uv.width, border.x / size.x * uv.width, border.z / size.x * uv.width);
  const auto v = stops(uv.y, uv.height, border.y / size.y * uv.height, border.w / size.y * uv.height);
  for (size_t row = 0; row < 3; ++row) {
    for (size_t column = 0; column < 3; ++column) {
      const Rect place{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
      // Strips without a border, or a middle that was squeezed away, have nothing to draw.
      if (place.width <= 0 || place.height <= 0) continue;
      mesh.AddRect(place, DrawnColor(), {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]});
    }
  }
}

void Image::Draw(GraphicMesh& mesh) {
  // The mesh was cleared before, so it just stays empty.
  if (_fillAmount <= 0) return;
  const Rect area = DrawnArea();
  mesh.Use(MainTexture());
  if (!_sprite) {
    mesh.AddRect(area, DrawnColor());
  } else if (_sprite->HasBorder()) {
    DrawSliced(mesh, area);
  } else {
    mesh.AddRect(area, DrawnColor(), _sprite->Uv());
  }
  // Measured along the drawn area and not the whole rectangle, so half filled is half of the
  // picture even when it was shrunk.
  CutToFill(mesh, area);
}

// The picture is cropped and not squeezed. Cut keeps what lies before the line, so for Left and
// Down normal and distance are negated: an area from 0 to 100 filled by 0.25 to the left is cut at
// -100 + 25 = -75, which keeps x from 75 on.
void Image::CutToFill(GraphicMesh& mesh, const Rect& area) const {
  if (_fillAmount >= 1) return;
  switch (_fillDirection) {
    case engine::FillDirection::Right:
      return mesh.Cut({1, 0}, area.x + area.width * _fillAmount);
    case engine::FillDirection::Left:
      return mesh.Cut({-1, 0}, -area.MaxX() + area.width * _fillAmount);
    case engine::FillDirection::Up:
      return mesh.Cut({0, 1}, area.y + area.height * _fillAmount);
    case engine::FillDirection::Down:
      return mesh.Cut({0, -1}, -area.MaxY() + area.height * _fillAmount);
  }
}

// --- TextureImage ---

void TextureImage::Describe(TypeBuilder& type) {
  type.Class<TextureImage>().Base<Graphic>().Field("texture", &TextureImage::_texture).Field("uv", &TextureImage::_uv);
}

void TextureImage::SetUv(Rect uv) {
  if (uv == _uv) return;
  _uv = uv;
  MarkChanged();
}

void TextureImage::Draw(GraphicMesh& mesh) {
  mesh.Use(_texture);
  const Rect area = RectTransform()->Rect();
  // The part to show matters only with a texture; without one the rectangle is plain.
  _texture ? mesh.AddRect(area, DrawnColor(), _uv) : mesh.AddRect(area, DrawnColor());
}

}  // namespace engine
