#pragma once

#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class Canvas;
class Material;
class Texture;
struct GraphicMesh;

// Something that a canvas shows: an image, a text, or what a derived class draws. By default it is its rectangle, in
// its colour and with its main texture.
class Graphic : public Component {
 public:
  static void Describe(TypeBuilder& type);
  Graphic();
  ~Graphic() override;

  virtual engine::Color Color() const { return _color; }
  virtual void SetColor(engine::Color color);
  float Alpha() const { return Color().a; }
  void SetAlpha(float alpha) { SetColor(Color().WithAlpha(alpha)); }
  // None for the usual one. A change of the material's own values is seen by itself.
  const Ptr<engine::Material>& Material() const noexcept { return _material; }
  void SetMaterial(Ptr<engine::Material> material);
  virtual Ptr<Texture> MainTexture() const { return {}; }

  // Whether it receives pointers, and keeps them from what is behind it.
  bool TakesPointers() const noexcept { return _takesPointers; }
  void SetTakesPointers(bool takes) { _takesPointers = takes; }
  // Whether masks above it hide parts of it.
  bool IsMaskable() const noexcept { return _maskable; }
  void SetMaskable(bool maskable);

  // The nearest canvas above; none when nothing shows it.
  Ref<engine::Canvas> Canvas() const;
  // How it is drawn has changed, and its triangles are made anew before they are drawn the next time.
  void MarkChanged() noexcept { _changed = true; }
  // Whether a point of its rectangle's coordinates lies in it, for pointers.
  virtual bool Contains(Vector2 point) const;

  // A second colour, multiplied with the first, for the states of controls.
  engine::Color Tint() const noexcept { return _tint; }
  void SetTint(engine::Color tint);

  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override;

 protected:
  virtual void Draw(GraphicMesh& mesh);
  engine::Color DrawnColor() const { return Color() * _tint; }

 private:
  friend class CanvasDrawing;
  // With all effects.
  const GraphicMesh& Mesh();

  engine::Color _color = kWhite, _tint = kWhite;
  Ptr<engine::Material> _material;
  bool _takesPointers = true, _maskable = true;
  bool _changed = true;
  uint32_t _meshRevision = 0;
  std::unique_ptr<GraphicMesh> _mesh;
};

}  // namespace engine
