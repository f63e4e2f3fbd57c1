#pragma once

#include "engine/interface/Graphic.h"
#include "engine/interface/Layout.h"
#include "engine/types/Enum.h"

namespace engine {

class Sprite;

// To which side a partly filled image grows.
ENGINE_ENUM(FillDirection, Right, Left, Up, Down);

// Shows a sprite, or a plain rectangle without one. A sprite with a border keeps it when it is stretched.
class Image : public Graphic, public ILayoutElement {
 public:
  static void Describe(TypeBuilder& type);

  const Ptr<engine::Sprite>& Sprite() const noexcept { return _sprite; }
  void SetSprite(Ptr<engine::Sprite> sprite);
  Ptr<Texture> MainTexture() const override;

  // The part that is seen, from 0 to 1.
  float FillAmount() const noexcept { return _fillAmount; }
  void SetFillAmount(float amount);
  void SetFillDirection(engine::FillDirection direction);
  // Shrinks the picture to the sprite's proportions, without a border.
  void SetPreservesAspect(bool preserves);

  LayoutSize GetLayoutSize(Axis axis) const override;

 protected:
  void Draw(GraphicMesh& mesh) override;
  // Where the picture lies.
  Rect DrawnArea() const;
  void CutToFill(GraphicMesh& mesh, const Rect& area) const;

 private:
  void DrawSliced(GraphicMesh& mesh, const Rect& area) const;

  Ptr<engine::Sprite> _sprite;
  float _fillAmount = 1;
  engine::FillDirection _fillDirection = engine::FillDirection::Right;
  bool _preserveAspect = false;
};

// Shows a texture that belongs to no sprite, or a part of it.
class TextureImage : public Graphic {
 public:
  static void Describe(TypeBuilder& type);

  Ptr<Texture> MainTexture() const override { return _texture; }
  Rect Uv() const noexcept { return _uv; }
  void SetUv(Rect uv);

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  Ptr<Texture> _texture;
  Rect _uv{0, 0, 1, 1};
};

}  // namespace engine
