/*
 * Turns a glyph's outline into a picture of distances. HarfBuzz calls the draw functions, which
 * collect the outline in pixels as straight lines, with curves cut into short ones. Draw then
 * counts windings to tell inside from outside, removes lines within the ink if parts overlap, and
 * measures how far each pixel is from the nearest line left. The windings give the sign and the
 * lines the size of each distance.
 */
#include "engine/text/DistanceField.h"

#include <harfbuzz/hb.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

namespace engine {

namespace {

constexpr float kFlatness = 0.1f;  // pixels by which a line may leave its curve

// A glyph's outline as straight lines in pixels.
struct Outline {
  struct Line {
    Vector2 from, to;
  };
  std::vector<Line> lines;
  Vector2 origin;
  float scale;

  Vector2 At(float x, float y) const { return origin + Vector2{x, y} * scale; }
  // Drops lines without length, since later steps divide by the length.
  void Add(Vector2 from, Vector2 to) {
    if (!(from == to)) lines.push_back({from, to});
  }
  // Cuts a cubic curve into pieces of equal steps in t. With n pieces the curve leaves its chords
  // by at most 0.75 * bend / n², which is solved for n here. A bend of 1 pixel gives the root of
  // 7.5, about 2.7, so 3 pieces; a bend of 0 still gives one.
  void AddCurve(Vector2 a, Vector2 b, Vector2 c, Vector2 d) {
    const float bend = std::max((a - b * 2 + c).Length(), (b - c * 2 + d).Length());
    const int count = std::clamp(static_cast<int>(std::ceil(std::sqrt(bend * 0.75f / kFlatness))), 1, 100);
    Vector2 last = a;
    for (int i = 1; i <= count; ++i) {
      // In the last step t is exactly 1 and s is 0, so the curve ends on d itself and the outline
      // has no gap there.
      const float t = static_cast<float>(i) / static_cast<float>(count), s = 1 - t;
      const Vector2 next = a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
      Add(last, next);
      last = next;
    }
  }

  // By how many parts of the outline a point is enclosed; 0 is outside.
  int WindingAt(Vector2 point) const {
    int winding = 0;
    for (const auto& [from, to] : lines) {
      // An end at the point's own height counts as below it, so a corner shared by two lines isn't
      // counted twice. Level lines are skipped too, which keeps the division below from zero.
      if ((from.y <= point.y) == (to.y <= point.y)) continue;
      const float x = from.x + (to.x - from.x) * (point.y - from.y) / (to.y - from.y);
      // Only crossings to the left count, plus one for a line going up and minus one for one going
      // down.
      if (x < point.x) winding += to.y > from.y ? 1 : -1;
    }
    return winding;
  }
  // Parts may overlap, as a cedilla does with its letter. What lies inside of the ink is no edge.
  void RemoveInnerLines() {
    std::vector<Line> edges;
    for (const auto& [from, to] : lines) {
      const Vector2 line = to - from;
      const float length = line.Length();
      // A hundredth of a pixel to the side, enough to see what lies on either side of the line.
      const Vector2 aside = Vector2{-line.y, line.x} * (0.01f / length);
      // Pieces are at most one pixel long, as a line may be an edge for only part of its way: a
      // length of 2.5 gives 3 pieces.
      const float pieces = std::ceil(length);
      for (float i = 0; i < pieces; ++i) {
        const Vector2 middle = from + line * ((i + 0.5f) / pieces);
        // A piece is an edge only if one side is outside. Windings of 1 and 2 are both ink, so
        // such a piece goes.
        if ((WindingAt(middle + aside) == 0) == (WindingAt(middle - aside) == 0)) continue;
        edges.push_back({from + line * (i / pieces), from + line * ((i + 1) / pieces)});
      }
    }
    // Replaced only now, because WindingAt needs the whole outline during the loop.
    lines = std::move(edges);
  }

  // The same for the centre of each pixel: first each line notes where it crosses the rows, then rows are summed up.
  std::vector<int> Windings(int width, int height) const {
    std::vector<int> windings(static_cast<size_t>(width * height));
    for (const auto& [from, to] : lines) {
      const int direction = to.y > from.y ? 1 : -1;
      // Useless for a level line, but such a line has no rows to visit below.
      const float slope = (to.x - from.x) / (to.y - from.y);
      // Covers the rows whose centres the line passes: from 1.2 up to 3.6 these are rows 1 to 3,
      // with centres at 1.5, 2.5 and 3.5.
      const int last = std::min(static_cast<int>(std::ceil(std::max(from.y, to.y) - 0.5f)), height);
      for (int y = std::max(static_cast<int>(std::ceil(std::min(from.y, to.y) - 0.5f)), 0); y < last; ++y) {
        const float x = from.x + slope * (static_cast<float>(y) + 0.5f - from.y);
        // The first pixel whose centre isn't left of the crossing: 2.3 gives pixel 2, with its
        // centre at 2.5. Crossings left of the picture count from pixel 0, and those beyond its
        // right edge affect no pixel.
        const int pixel = std::max(static_cast<int>(std::ceil(x - 0.5f)), 0);
        if (pixel < width) windings[static_cast<size_t>(y * width + pixel)] += direction;
      }
    }
    // Each pixel gets the sum of all crossings up to it in its row, which is its winding.
    for (auto row = windings.begin(); row != windings.end(); row += width) std::partial_sum(row, row + width, row);
    return windings;
  }

  // From the centre of each pixel to the nearest line, and no more than the range.
  std::vector<float> SquaredDistances(int width, int height, float range) const {
    std::vector<float> squares(static_cast<size_t>(width * height), range * range);
    // Only pixels in reach of a line can have it as their nearest.
    const auto reach = [range](float a, float b, int limit) {
      // For a line from 10 to 12 and a range of 4 this gives the pixels from 6 up to 16, cut to
      // the picture.
      const int first = std::clamp(static_cast<int>(std::floor(std::min(a, b) - range)), 0, limit);
      return std::pair(first, std::clamp(static_cast<int>(std::ceil(std::max(a, b) + range)), first, limit));
    };
    for (const auto& [from, to] : lines) {
      const auto [left, right] = reach(from.x, to.x, width);
      const auto [bottom, top] = reach(from.y, to.y, height);
      const Vector2 line = to - from;
      const float inverse = 1 / line.SquaredLength();
      for (int y = bottom; y < top; ++y) {
        const float py = static_cast<float>(y) + 0.5f - from.y;
        float* row = &squares[static_cast<size_t>(y * width)];
        for (int x = left; x < right; ++x) {
          const float px = static_cast<float>(x) + 0.5f - from.x;
          // The share of the line at which its nearest point lies. Held between 0 and 1, so past
          // an end the end itself is nearest.
          float t = (px * line.x + py * line.y) * inverse;
          t = t < 0 ? 0 : t;
          t = t > 1 ? 1 : t;
          const float dx = px - line.x * t, dy = py - line.y * t;
          const float square = dx * dx + dy * dy;
          row[x] = square < row[x] ? square : row[x];
        }
      }
    }
    return squares;
  }
};

Outline& In(void* data) { return *static_cast<Outline*>(data); }
Vector2 Current(const Outline& outline, const hb_draw_state_t* state) {
  return outline.At(state->current_x, state->current_y);
}

// Made once and then immutable, so that threads can share it. HarfBuzz itself draws the line that
// closes a contour, so lines and curves are all that is needed.
hb_draw_funcs_t* DrawFunctions() {
  static hb_draw_funcs_t* const functions = [] {
    hb_draw_funcs_t* f = hb_draw_funcs_create();
    hb_draw_funcs_set_line_to_func(
        f,
        [](hb_draw_funcs_t*, void* data, hb_draw_state_t* state, float x, float y, void*) {
          Outline& outline = In(data);
          outline.Add(Current(outline, state), outline.At(x, y));
        },
        nullptr, nullptr);
    hb_draw_funcs_set_quadratic_to_func(
        f,
        [](hb_draw_funcs_t*, void* data, hb_draw_state_t* state, float cx, float cy, float x, float y, void*) {
          Outline& outline = In(data);
          const Vector2 from = Current(outline, state), control = outline.At(cx, cy), to = outline.At(x, y);
          // The same curve as a cubic one, whose controls lie two thirds of the way to the single
          // control: 0, 3, 6 becomes 0, 2, 4, 6.
          outline.AddCurve(from, from + (control - from) * (2.0f / 3), to + (control - to) * (2.0f / 3), to);
        },
        nullptr, nullptr);
    hb_draw_funcs_set_cubic_to_func(
        f,
        [](hb_draw_funcs_t*, void* data, hb_draw_state_t* state, float ax, float ay, float bx, float by, float x,
           float y, void*) {
          Outline& outline = In(data);
          outline.AddCurve(Current(outline, state), outline.At(ax, ay), outline.At(bx, by), outline.At(x, y));
        },
        nullptr, nullptr);
    hb_draw_funcs_make_immutable(f);
    return f;
  }();
  return functions;
}

}  // namespace

void DistanceField::Draw(hb_font_t* font, uint32_t glyph, Vector2 origin, float scale) const {
  Outline outline{{}, origin, scale};
  hb_font_get_glyph_shape(font, glyph, DrawFunctions(), &outline);
  // Counted on the whole outline and kept, since after RemoveInnerLines the outline may no longer
  // be closed.
  const std::vector<int> windings = outline.Windings(width, height);
  // Only a winding beyond 1 either way shows an overlap. The removal tests each piece against
  // every line, so it is left out for other glyphs.
  if (std::ranges::any_of(windings, [](int winding) { return std::abs(winding) > 1; })) outline.RemoveInnerLines();
  const std::vector<float> squares = outline.SquaredDistances(width, height, range);

  for (size_t y = 0, i = 0; y < static_cast<size_t>(height); ++y) {
    uint8_t* row = pixels + y * stride;
    for (int x = 0; x < width; ++x, ++i) {
      const float distance = std::sqrt(squares[i]) / range;
      // Inside at full range gives 255.5, cut to 255; on the line it is 128; outside at full range
      // 0.5, cut to 0.
      row[x] = static_cast<uint8_t>(128 + 127.5f * (windings[i] != 0 ? distance : -distance));
    }
  }
}

}  // namespace engine
