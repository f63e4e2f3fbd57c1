#pragma once

#include "engine/content/DataAsset.h"

namespace engine {

class Texture;

// A picture for the interface: a part of a texture that many share. In content/ it is Name.svg or Name.png, and its id
// is that path without the ending. Lengths are pixels of the screen that the interface was designed for; those of its
// texture may be more or fewer.
class Sprite : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  Sprite() = default;
  // All of a texture.
  explicit Sprite(Ptr<Texture> texture);
  Sprite(Ptr<Texture> texture, Rect area, Vector2 size, Vector4 border = {});

  const Ptr<Texture>& GetTexture() const noexcept { return _texture; }
  Vector2 Size() const noexcept { return _size; }
  // What keeps its size when the picture is stretched: left, bottom, right, top.
  Vector4 Border() const noexcept { return _border; }
  bool HasBorder() const noexcept { return _border != Vector4{}; }
  // Its place in texture coordinates.
  Rect Uv() const;

 private:
  Ptr<Texture> _texture;
  Rect _area;  // in the texture's pixels, from its lower left corner
  Vector2 _size;
  Vector4 _border;
};

}  // namespace engine
