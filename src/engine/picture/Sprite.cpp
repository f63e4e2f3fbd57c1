/*
 * Describes a part of a texture with its size on screen, and turns its pixels into texture
 * coordinates.
 */
#include "engine/picture/Sprite.h"

#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

void Sprite::Describe(TypeBuilder& type) { type.Class<Sprite>().Base<DataAsset>(); }

Sprite::Sprite(Ptr<Texture> texture, Rect area, Vector2 size, Vector4 border)
    : _texture(std::move(texture)), _area(area), _size(size), _border(border) {
  // The parameter was moved from, so the member is checked.
  if (!_texture) throw ArgumentNullError("texture");
}

Sprite::Sprite(Ptr<Texture> texture) : _texture(std::move(texture)) {
  if (!_texture) throw ArgumentNullError("texture");
  _size = {static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
  _area = {0, 0, _size.x, _size.y};
}

Rect Sprite::Uv() const {
  if (!_texture) return {};
  const auto width = static_cast<float>(_texture->Width()), height = static_cast<float>(_texture->Height());
  // An area {64, 32, 128, 64} of a 256 by 128 texture becomes {0.25, 0.25, 0.5, 0.5}.
  return {_area.x / width, _area.y / height, _area.width / width, _area.height / height};
}

}  // namespace engine
