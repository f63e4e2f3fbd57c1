#pragma once

#include <vector>

#include "engine/content/DataAsset.h"

namespace engine {

struct TextQuad;

// One pass over all letters of a text. Its quads are drawn once for each layer, the first layer lowest, so that no
// letter's outline covers its neighbour.
struct TextLayer {
  Color color;
  bool isFace;         // takes the colours of the text; other layers only their alpha
  Vector2 offset;      // parts of the font size
  float edge = 0.5f;   // the value of the glyph atlas, in [0, 1], at which the letter ends
  float softness = 0;  // by how much the values of a blurred edge differ

  Color ColorOf(const TextQuad& quad) const;
};

// How letters are painted. Lengths are parts of the font size. Outline and half of the softness together can't be wider
// than GlyphAtlas::kDistances / 2.
class FontMaterial : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  Color faceColor = kWhite;  // multiplied with the colours of the text
  Color outlineColor = kBlack;
  float outlineWidth = 0;  // around the letter
  Color shadowColor = kClear;
  Vector2 shadowOffset{0.03f, -0.06f};
  float shadowSoftness = 0;  // width of the blurred edge

  // The shadow, which has the outline's width, the outline and the face, without those that can't be seen.
  std::vector<TextLayer> Layers() const;
};

}  // namespace engine
