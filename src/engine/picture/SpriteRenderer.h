#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Visual.h"
#include "engine/scene/Component.h"

namespace engine {

// Shows a sprite in the world, around its object's place and in its plane. 100 pixels are one unit.
class SpriteRenderer : public Component, private Visual {
 public:
  static void Describe(TypeBuilder& type);

  const Ptr<Sprite>& GetSprite() const noexcept { return _sprite; }
  void SetSprite(Ptr<Sprite> sprite) { _sprite = std::move(sprite); }
  engine::Color Color() const noexcept { return _color; }
  void SetColor(engine::Color color) { _color = color; }

  void OnEnable() override { Show(); }
  void OnDisable() override { Hide(); }

 private:
  void Draw(View& view) const override;

  Ptr<Sprite> _sprite;
  engine::Color _color = kWhite;
  int _order = 0;  // the lowest first, and then the farthest first
  Ptr<Material> _material = New<Material>("Sprite");
};

}  // namespace engine
