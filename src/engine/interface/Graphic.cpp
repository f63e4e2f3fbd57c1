/*
 * Holds what graphics have in common and makes their triangles late, when they are asked for after
 * a change. Setters of colours just mark the mesh as changed, while material, maskability and
 * switching on or off count a structure change in the transform. Mesh then clears the old
 * triangles, calls the virtual Draw and lets the active effects of the object work on the result.
 */
#include "engine/interface/Graphic.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Facet.h"
#include "engine/interface/GraphicMesh.h"
#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"
#include "engine/types/Describe.h"

namespace engine {

// Defined here because the mesh is held by a unique_ptr, whose deletion needs the complete
// GraphicMesh, and the header only declares it.
Graphic::Graphic() = default;
Graphic::~Graphic() = default;

void Graphic::Describe(TypeBuilder& type) {
  type.Class<Graphic>()
      .Base<Component>()
      .Field("color", &Graphic::_color)
      .Field("material", &Graphic::_material)
      .Field("takesPointers", &Graphic::_takesPointers)
      .Field("maskable", &Graphic::_maskable)
      .AfterRead(&Graphic::MarkChanged);
}

void Graphic::SetColor(engine::Color color) {
  if (color == _color) return;
  _color = color;
  MarkChanged();
}

void Graphic::SetTint(engine::Color tint) {
  if (tint == _tint) return;
  _tint = tint;
  MarkChanged();
}

void Graphic::SetMaterial(Ptr<engine::Material> material) {
  if (material == _material) return;
  _material = std::move(material);
  Transform().CountStructureChange();
}

void Graphic::SetMaskable(bool maskable) {
  if (maskable == _maskable) return;
  _maskable = maskable;
  Transform().CountStructureChange();
}

Ref<engine::Canvas> Graphic::Canvas() const { return GetInParents<engine::Canvas>(); }

void Graphic::OnEnable() {
  MarkChanged();
  Transform().CountStructureChange();
}
void Graphic::OnRectChanged() { MarkChanged(); }
void Graphic::OnDisable() { Transform().CountStructureChange(); }

bool Graphic::Contains(Vector2 point) const { return RectTransform()->Rect().Contains(point); }

void Graphic::Draw(GraphicMesh& mesh) {
  const Ptr<Texture> texture = MainTexture();
  mesh.Use(texture);
  // The shorter call marks its corners as plain, so that no texture is looked up for them.
  texture ? mesh.AddRect(RectTransform()->Rect(), DrawnColor(), {0, 0, 1, 1})
          : mesh.AddRect(RectTransform()->Rect(), DrawnColor());
}

const GraphicMesh& Graphic::Mesh() {
  if (!_mesh) _mesh = std::make_unique<GraphicMesh>();
  // The flag is cleared before drawing: a change that is marked while Draw or an effect runs is
  // kept for the next call.
  if (!std::exchange(_changed, false)) return *_mesh;
  ++_meshRevision;
  _mesh->Clear();
  Draw(*_mesh);
  const auto& components = Owner().Components();
  for (size_t i = 0; i < components.size(); ++i) {
    if (!components[i]->IsActiveAndEnabled()) continue;
    if (auto* effect = FacetOf<IMeshEffect>(*components[i])) effect->ModifyMesh(*_mesh);
  }
  return *_mesh;
}

}  // namespace engine
