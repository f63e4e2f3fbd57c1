#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Math.h"

struct hb_font_t;

namespace engine {

// One face of a font file. Lengths are parts of the font size.
class FontFace {
 public:
  // Throws FileError when there is no such face.
  FontFace(const std::string& path, int index);
  ~FontFace();
  FontFace(const FontFace&) = delete;
  FontFace& operator=(const FontFace&) = delete;

  hb_font_t* Handle() const noexcept { return _font; }
  float Unit() const noexcept { return _unit; }  // one of the file's units
  bool IsBold() const noexcept;
  float Ascent() const noexcept { return _ascent; }
  float Descent() const noexcept { return _descent; }   // below the base line, greater than 0
  uint32_t GlyphOf(char32_t character) const noexcept;  // 0 when it has none
  float AdvanceOf(uint32_t glyph) const noexcept;
  // Where the glyph has ink, from its origin on the base line.
  Rect InkOf(uint32_t glyph) const noexcept;

  // Its place in the glyph atlas plus 1, or 0; kept here so that finding it costs nothing.
  uint32_t& AtlasIndex(uint32_t glyph);

 private:
  hb_font_t* _font;
  float _unit, _ascent = 0, _descent = 0;
  std::vector<uint32_t> _atlasIndices;
};

}  // namespace engine
