/*
 * Moves the vertices of a graphic's mesh so that it leans. The setters limit fractions as they
 * store them, and ModifyMesh turns the stored amount into an offset that grows with a vertex's
 * distance from the pivot, or blends the offsets of four corners.
 */
#include "ui/styles/UISkew.h"

#include <algorithm>
#include <cmath>

#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void FourCornersSkew::Describe(TypeBuilder& type) {
  type.Class<FourCornersSkew>("Game.Core.Components.UISkew.FourCornersSkew")
      .Field("topLeft", &FourCornersSkew::topLeft)
      .Field("topRight", &FourCornersSkew::topRight)
      .Field("bottomLeft", &FourCornersSkew::bottomLeft)
      .Field("bottomRight", &FourCornersSkew::bottomRight);
}

void UISkew::Describe(TypeBuilder& type) {
  type.Class<UISkew>("Game.Core.Components.UISkew")
      .Base<MeshEffect>()
      .Field("_type", &UISkew::_type)
      .Field("_mode", &UISkew::_mode)
      .Field("_skew", &UISkew::_skew)
      .Field("_skewCorners", &UISkew::_skewCorners);
}

// The mode at the time of the call decides, so set the mode before the amount: a later change of
// mode doesn't limit what is stored.
float UISkew::TryClamp1(float value) const {
  return _mode == SkewMode::Relative ? std::clamp(value, -1.0f, 1.0f) : value;
}

void UISkew::SetSkewCorners(const FourCornersSkew& corners) {
  Set(_skewCorners, {TryClamp2(corners.topLeft), TryClamp2(corners.topRight), TryClamp2(corners.bottomLeft),
                     TryClamp2(corners.bottomRight)});
}

void UISkew::ModifyMesh(GraphicMesh& mesh) {
  const Rect rect = RectTransform()->Rect();
  const float width = rect.width, height = rect.height;
  if (_type == SkewType::FourCorners) {
    // Angles have no meaning of their own for corners; they count as units here.
    const Vector2 unit = _mode == SkewMode::Relative ? rect.Size() : Vector2{1, 1};
    for (InterfaceVertex& vertex : mesh.vertices) {
      // Where the vertex lies, from 0 to 1 across the rectangle; an empty side gives 0 instead of
      // a division by zero. With topRight {10, 3} alone, the upper right vertex moves by all of it
      // and one in the middle by a quarter, {2.5, 0.75}.
      const float u = width > 0 ? Clamp01((vertex.position.x - rect.x) / width) : 0;
      const float v = height > 0 ? Clamp01((vertex.position.y - rect.y) / height) : 0;
      const Vector2 top = Lerp(_skewCorners.topLeft, _skewCorners.topRight, u);
      const Vector2 offset = Lerp(Lerp(_skewCorners.bottomLeft, _skewCorners.bottomRight, u), top, v);
      vertex.position.x += offset.x * unit.x;
      vertex.position.y += offset.y * unit.y;
    }
    return;
  }
  const float length = _type == SkewType::Horisontal ? height : width;
  if (length == 0) return;
  // An edge is half the length from the middle, hence the 2. At height 50 and skew 8 the slope is
  // 0.32, so the upper edge at y = 25 moves by 8 and the lower one by -8.
  float slope = 2 * _skew / length;
  if (_mode == SkewMode::Relative) slope = 2 * _skew;
  if (_mode == SkewMode::Angle) slope = std::tan(_skew * kRadians);
  for (InterfaceVertex& vertex : mesh.vertices) {
    if (_type == SkewType::Horisontal) {
      vertex.position.x += slope * vertex.position.y;
    } else {
      vertex.position.y += slope * vertex.position.x;
    }
  }
}

}  // namespace vantor
