/*
 * Hands the effect amounts to the shader through spare texture coordinates of each vertex, so that
 * they travel with the mesh.
 */
#include "ui/styles/UIUberParameters.h"

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void UIUberParameters::Describe(TypeBuilder& type) {
  type.Class<UIUberParameters>("Game.Core.Components.UIUberParameters")
      .Base<MeshEffect>()
      .Field("_grayscale", &UIUberParameters::_grayscale)
      .Field("_tint", &UIUberParameters::_tint)
      .Field("_tintColor", &UIUberParameters::_tintColor)
      .Field("_dodge", &UIUberParameters::_dodge)
      .Field("_dodgeColor", &UIUberParameters::_dodgeColor);
}

void UIUberParameters::ModifyMesh(GraphicMesh& mesh) {
  // The amount scales the colour's alpha, so 0 switches the effect off whatever the colour.
  // Nothing here limits amounts to 0 to 1.
  const Vector4 tint{_tintColor.r, _tintColor.g, _tintColor.b, _tint * _tintColor.a};
  const Vector4 dodge{_dodgeColor.r, _dodgeColor.g, _dodgeColor.b, _dodge * _dodgeColor.a};
  for (InterfaceVertex& vertex : mesh.vertices) {
    // The other components of uv0 are left as they are.
    vertex.uv0.z = _grayscale;
    vertex.uv1 = tint;
    vertex.uv2 = dodge;
  }
}

}  // namespace vantor
