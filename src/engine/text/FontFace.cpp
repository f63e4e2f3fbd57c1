/*
 * Opens one face of a font file with HarfBuzz and gives its measures in parts of the font size.
 * The constructor derives _unit from the face's units per em, and the measuring methods multiply
 * by it.
 */
#include "engine/text/FontFace.h"

#include <harfbuzz/hb-ot.h>
#include <harfbuzz/hb.h>

#include "engine/base/Error.h"

namespace engine {

FontFace::FontFace(const std::string& path, int index) {
  hb_blob_t* blob = hb_blob_create_from_file_or_fail(path.c_str());
  if (blob == nullptr) throw FileError("Font file can't be read: " + path);
  // hb_face_create never returns null, so a missing face has to be found by the count. A negative
  // index becomes a huge number here and fails as well.
  const bool found = static_cast<unsigned>(index) < hb_face_count(blob);
  hb_face_t* face = hb_face_create(blob, static_cast<unsigned>(index));
  // The face holds its own reference to the blob, as the font does to the face, so ours can go.
  hb_blob_destroy(blob);
  _font = hb_font_create(face);
  _unit = 1.0f / static_cast<float>(hb_face_get_upem(face));
  hb_face_destroy(face);
  if (!found) {
    // The destructor doesn't run when the constructor throws.
    hb_font_destroy(_font);
    throw FileError("Font file has no such face: " + path);
  }
  hb_font_make_immutable(_font);  // threads draw its glyphs
  hb_font_extents_t extents{};
  hb_font_get_h_extents(_font, &extents);
  _ascent = static_cast<float>(extents.ascender) * _unit;
  // The descender is usually negative, below the base line; turned round, the descent is positive.
  _descent = static_cast<float>(-extents.descender) * _unit;
}

FontFace::~FontFace() { hb_font_destroy(_font); }

bool FontFace::IsBold() const noexcept { return hb_style_get_value(_font, HB_STYLE_TAG_WEIGHT) >= 600; }

uint32_t FontFace::GlyphOf(char32_t character) const noexcept {
  hb_codepoint_t glyph = 0;
  hb_font_get_nominal_glyph(_font, character, &glyph);
  return glyph;
}

float FontFace::AdvanceOf(uint32_t glyph) const noexcept {
  return static_cast<float>(hb_font_get_glyph_h_advance(_font, glyph)) * _unit;
}

// With a bearing of 700 and a height of -900, the lower edge is at -200 and the height becomes
// 900.
Rect FontFace::InkOf(uint32_t glyph) const noexcept {
  hb_glyph_extents_t extents{};
  hb_font_get_glyph_extents(_font, glyph, &extents);
  // The file's height grows downwards from the upper edge.
  return {static_cast<float>(extents.x_bearing) * _unit, static_cast<float>(extents.y_bearing + extents.height) * _unit,
          static_cast<float>(extents.width) * _unit, static_cast<float>(-extents.height) * _unit};
}

// Don't hold on to the reference: a call for a higher glyph may move the entries.
uint32_t& FontFace::AtlasIndex(uint32_t glyph) {
  if (glyph >= _atlasIndices.size()) _atlasIndices.resize(glyph + 1);
  return _atlasIndices[glyph];
}

}  // namespace engine
