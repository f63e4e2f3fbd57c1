/*
 * Turns the settings of a material into the passes that paint a text. Layers decides which passes
 * there are and where each one's edge lies in the glyph atlas, and ColorOf then gives the colour
 * of one quad in such a pass.
 */
#include "engine/text/FontMaterial.h"

#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"
#include "engine/types/Describe.h"

namespace engine {

void FontMaterial::Describe(TypeBuilder& type) {
  type.Class<FontMaterial>()
      .Base<DataAsset>()
      .Field("faceColor", &FontMaterial::faceColor)
      .Field("outlineColor", &FontMaterial::outlineColor)
      .Field("outlineWidth", &FontMaterial::outlineWidth)
      .Field("shadowColor", &FontMaterial::shadowColor)
      .Field("shadowOffset", &FontMaterial::shadowOffset)
      .Field("shadowSoftness", &FontMaterial::shadowSoftness);
}

std::vector<TextLayer> FontMaterial::Layers() const {
  // More distance from the letter means a lower value: an outline of 0.05 ends at 0.5 - 0.05 /
  // 0.3125 = 0.34, while 0.5 is the letter's own edge.
  const auto level = [](float distance) { return Clamp01(0.5f - distance / GlyphAtlas::kDistances); };
  std::vector<TextLayer> layers;
  if (shadowColor.a > 0) {
    const float softness = Clamp01(shadowSoftness / GlyphAtlas::kDistances);
    layers.push_back({shadowColor, false, shadowOffset, level(outlineWidth), softness});
  }
  if (outlineColor.a > 0 && outlineWidth > 0) layers.push_back({outlineColor, false, {}, level(outlineWidth), 0});
  if (faceColor.a > 0) layers.push_back({faceColor, true, {}, 0.5f, 0});
  return layers;
}

Color TextLayer::ColorOf(const TextQuad& quad) const {
  return isFace ? color * quad.color : color.WithAlpha(color.a * quad.color.a);
}

}  // namespace engine
