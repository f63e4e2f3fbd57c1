#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/base/Math.h"

struct hb_font_t;

namespace engine {

// Draws a glyph as distances to its outline: 128 lies on it, more is inside, 0 and 255 are `range` pixels away.
// `pixels` is the lower left one of width * height pixels, whose rows lie `stride` bytes apart from the bottom up.
// `origin` is the glyph's in pixels, `scale` the pixels of one unit of the font.
struct DistanceField {
  uint8_t* pixels;
  int width, height;
  size_t stride;
  float range;

  void Draw(hb_font_t* font, uint32_t glyph, Vector2 origin, float scale) const;
};

}  // namespace engine
