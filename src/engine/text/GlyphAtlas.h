#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class FontFace;

// The pictures of all glyphs that were laid out, on pages in main memory. A pixel isn't ink but the distance to the
// glyph's edge, so one picture serves every size, outline and shadow:
//
//   distance = (pixel / 255 - 0.5) * kDistances    in parts of the font size, more than 0 inside the glyph
//
// Whoever draws keeps a texture of one 8-bit channel for each page, filters it linearly and copies what TakeChanges
// tells. Rows go from the bottom up.
class GlyphAtlas {
 public:
  static constexpr int kPageSize = 2048;   // pixels of a side
  static constexpr float kGlyphSize = 64;  // pixels of the font size
  static constexpr float kReach = 10;      // pixels around a glyph that know their distance
  static constexpr float kDistances = 2 * kReach / kGlyphSize;
  static constexpr float kBarThickness = 0.05f;  // of the bar for underlining, in parts of the font size

  // That of the running application.
  static GlyphAtlas& Current();

  struct Place {
    int page = -1;  // -1 when there's nothing to draw, as for a blank
    Rect texture;   // from (0, 0) to (1, 1)
    Rect box;       // around the glyph's origin, in parts of the font size
  };
  // The glyph gets its place at once, and its picture when the page's changes are taken.
  const Place& Find(FontFace& face, uint32_t glyph);
  // A horizontal bar whose box has no width: it can be stretched to any. Each page has one.
  Place Bar(int page);

  struct Region {
    int x = 0, y = 0, width = 0, height = 0;
    bool IsEmpty() const noexcept { return width == 0; }
    void Include(const Region& other);
  };
  int PageCount() const noexcept { return static_cast<int>(_pages.size()); }
  // What changed since the last call.
  Region TakeChanges(int page);
  // The whole page will count as changed, for a new texture.
  void ForgetTaken(int page);
  const uint8_t* Pixels(int page) const { return _pages[static_cast<size_t>(page)].pixels.data(); }

 private:
  struct Shelf {
    int y, height, end;
  };
  struct Drawing {
    FontFace* face;
    uint32_t glyph;
    Region region;
    Vector2 origin;  // of the glyph, from the region's corner
  };
  struct Page {
    std::vector<uint8_t> pixels;
    std::vector<Shelf> shelves;
    int top = 0;  // of the highest shelf
    std::vector<Drawing> drawings;
    Region changed;
  };

  void AddPage();
  static void Draw(Page& page);
  static bool Fit(Page& page, Region& region);

  std::vector<Page> _pages;
  std::vector<Place> _places;
};

}  // namespace engine
