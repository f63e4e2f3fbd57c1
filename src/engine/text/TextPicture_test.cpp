/*
 * Paints arranged texts into an array of colours in memory and checks the resulting pixels. A
 * layout supplies quads, a material supplies layers, and the canvas reads the distances in the
 * glyph atlas to decide how much of each pixel a layer covers. The fixture's canvas keeps what was
 * drawn before, so a test either starts it afresh or compares it with an earlier copy. Style and
 * material are read at the time of drawing and must be set before.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>

#include "engine/base/Testing.h"
#include "engine/text/FontMaterial.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

namespace engine {
namespace {

// Draws texts as a shader would, pixel by pixel.
class Canvas {
 public:
  Canvas(int width, int height, Color background)
      : _width(width), _height(height), _pixels(static_cast<size_t>(width * height), background) {}

  // Row 0 is the lowest, as the y axis of the layout points up. The position isn't checked, so
  // callers must stay inside the canvas.
  Color At(int x, int y) const { return _pixels[static_cast<size_t>(y * _width + x)]; }

  void Draw(const TextLayout& layout, const std::vector<TextLayer>& layers) {
    auto& atlas = GlyphAtlas::Current();
    for (int page = 0; page < atlas.PageCount(); ++page) atlas.TakeChanges(page);
    // One layer is painted for the whole text before the next begins. A shadow can therefore not
    // fall on the face of a neighbouring letter, as it could if each quad were finished on its
    // own. Pictures come last, on top of the letters.
    for (const TextLayer& layer : layers) {
      for (const TextQuad& quad : layout.Quads()) Draw(quad, layer);
    }
    for (const TextSprite& sprite : layout.Sprites()) Fill(sprite.area, sprite.color);
  }

  void Fill(const Rect& area, Color color) {
    for (int y = static_cast<int>(area.y); y < area.MaxY(); ++y) {
      for (int x = static_cast<int>(area.x); x < area.MaxX(); ++x) Blend(x, y, color);
    }
  }

  void Save(const std::string& path) const {
    std::ofstream file(path, std::ios::binary);
    file << "P6 " << _width << " " << _height << " 255\n";
    // The picture format begins with the top row, so the rows are written from the highest y down.
    for (int y = _height - 1; y >= 0; --y) {
      for (int x = 0; x < _width; ++x) {
        const Color c = At(x, y);
        for (const float part : {c.r, c.g, c.b}) file.put(static_cast<char>(std::lround(part * 255)));
      }
    }
  }

 private:
  void Draw(const TextQuad& quad, const TextLayer& layer) {
    const Color color = layer.ColorOf(quad);
    const Vector2 move = layer.offset * quad.fontSize, low = quad.corners[0] + move;
    const float height = quad.corners[1].y - quad.corners[0].y, width = quad.corners[3].x - quad.corners[0].x;
    // How far the left edge moves to the right per unit of height. With a height of 20 and a top
    // moved by 4 it is 0.2, so halfway up a row begins 0.2 * 0.5 * 20 = 2 further right.
    const float slant = (quad.corners[1].x - quad.corners[0].x) / height;
    // An edge is at least as soft as one pixel.
    const float softness = std::max(1 / (quad.fontSize * GlyphAtlas::kDistances), layer.softness);
    for (int y = static_cast<int>(low.y); y <= low.y + height; ++y) {
      // Half a pixel is added because the middle of the pixel is what gets sampled.
      const float v = (static_cast<float>(y) + 0.5f - low.y) / height;
      const float begin = low.x + slant * v * height;
      for (int x = static_cast<int>(begin); x <= begin + width; ++x) {
        const float u = (static_cast<float>(x) + 0.5f - begin) / width;
        // The loops begin at a rounded position and include their end, so they also meet pixels
        // whose middle lies outside the quad.
        if (u < 0 || u > 1 || v < 0 || v > 1) continue;
        const float level =
            Sample(quad.page, quad.texture.x + quad.texture.width * u, quad.texture.y + quad.texture.height * v);
        // A level equal to the edge covers half of the pixel, and half the softness to either side
        // leads to all or nothing. With an edge of 0.5 and a softness of 0.1, 0.55 is fully
        // covered and 0.45 not at all.
        Blend(x, y, color.WithAlpha(color.a * Clamp01(0.5f + (level / 255 - layer.edge) / softness)));
      }
    }
  }

  // Mixes the four nearest pixels of the page. Their middles lie at halves, hence the 0.5 taken
  // off: position 10.5 becomes 10 and reads pixel 10 alone. Beyond the border of the page the
  // outermost pixel is repeated.
  static float Sample(int page, float u, float v) {
    const uint8_t* pixels = GlyphAtlas::Current().Pixels(page);
    const float x = u * GlyphAtlas::kPageSize - 0.5f, y = v * GlyphAtlas::kPageSize - 0.5f;
    const float fx = std::floor(x), fy = std::floor(y);
    const auto at = [&](float px, float py) {
      const auto clamped = [](float p) {
        return static_cast<size_t>(std::clamp(p, 0.0f, GlyphAtlas::kPageSize - 1.0f));
      };
      return static_cast<float>(pixels[clamped(py) * GlyphAtlas::kPageSize + clamped(px)]);
    };
    return Lerp(Lerp(at(fx, fy), at(fx + 1, fy), x - fx), Lerp(at(fx, fy + 1), at(fx + 1, fy + 1), x - fx), y - fy);
  }

  void Blend(int x, int y, Color color) {
    // Drawing and filling don't clip their areas; whatever lies outside the canvas is dropped
    // here.
    if (x < 0 || y < 0 || x >= _width || y >= _height) return;
    Color& pixel = _pixels[static_cast<size_t>(y * _width + x)];
    // The background shines through by what the colour's alpha leaves over, and the result is
    // opaque again.
    pixel = (pixel * (1 - color.a) + color * color.a).WithAlpha(1);
  }

  int _width, _height;
  std::vector<Color> _pixels;
};

constexpr Color kBackground{0.25f, 0.35f, 0.5f, 1};

class TextPictureTest : public testing::Test {
 protected:
  void Draw(std::string_view text, const Rect& area) {
    TextLayout layout;
    layout.Set(text, style);
    layout.Arrange(area);
    canvas.Draw(layout, material->Layers());
  }

  TestApp test;
  Canvas canvas{1000, 1000, kBackground};
  TextStyle style;
  Ptr<FontMaterial> material = New<FontMaterial>();
};

TEST_F(TextPictureTest, OutlineAndShadowLieAroundTheLetter) {
  style.size = 400;
  style.color = {1, 0.8f, 0, 1};
  material->outlineColor = {1, 0, 0, 1};
  material->outlineWidth = 0.1f;
  material->shadowColor = kBlack;
  material->shadowOffset = {0.1f, 0};
  Draw("l", {300, 300, 400, 600});
  // From the left to the right: outline, the letter's stem, outline, shadow.
  std::vector<Color> colors;
  // Each pixel is compared with its left neighbour, so the row starts at 1. Only a pixel equal to
  // that neighbour is recorded, which leaves out the mixed colours of soft edges, and a band of
  // one colour is recorded once.
  for (int x = 1; x < 1000; ++x) {
    const Color color = canvas.At(x, 600);
    const bool isEdge = !(color == canvas.At(x - 1, 600));
    if (!isEdge && (colors.empty() || !(colors.back() == color))) colors.push_back(color);
  }
  EXPECT_EQ(colors, (std::vector<Color>{kBackground, material->outlineColor, style.color, material->outlineColor,
                                        kBlack, kBackground}));
}

TEST_F(TextPictureTest, PartsThatOverlapAreOneLetter) {
  // The cedilla reaches into its letter. A seam would part them when the letter is painted a little thinner.
  style.size = 700;
  const auto pieces = [&](float edge) {
    // A fresh canvas for each call; letters of the call before would be counted too.
    canvas = Canvas(1000, 1000, kBlack);
    TextLayout layout;
    layout.Set("ç", style);
    layout.Arrange({100, 0, 900, 1000});
    canvas.Draw(layout, {{kWhite, true, {}, edge}});
    int count = 0;
    for (int x = 0; x < 1000; ++x) {
      // Going up a column, each step from dark to bright begins a new piece. A seam between
      // cedilla and letter would add one in each column that it crosses.
      for (int y = 1; y < 1000; ++y) count += canvas.At(x, y).r > 0.5f && canvas.At(x, y - 1).r <= 0.5f;
    }
    return count;
  };
  // A higher edge needs a higher level for the same cover and so paints the letter thinner.
  EXPECT_LE(pieces(0.52f), pieces(0.5f));
}

// With TEXT_PICTURE=file.ppm it also shows what texts look like.
TEST_F(TextPictureTest, TextsOfSeveralScriptsFillTheirAreas) {
  struct Piece {
    const char* text;
    Rect area;
    float size;
    bool decorated = false;
  };
  const Piece pieces[] = {
      {"<b>Wagon & Sons 42</b>", {20, 860, 960, 120}, 90, true},
      {"<b>Поезд Τρένο 列車字</b>", {20, 720, 960, 130}, 90, true},
      {"Rich <b>bold</b>, <i>italic</i>, <u>underlined</u> and <color=#FF8040>coloured <size=150%>large</size> "
       "text</color> with a <sprite name=\"coin\" tint=\"1\"/> and <u><color=lime>a link with a longer "
       "text</color></u>; "
       "今日は良い天気ですね。散歩に行きましょう、そして電車に乗ります。 Ещё немного кириллицы.",
       {20, 400, 460, 300},
       28},
      {"Small print: 0123456789 Ångström 鬱陶しい 한국어 ★→✔", {520, 650, 460, 50}, 14},
      {"Çąé Ωß", {520, 400, 460, 240}, 130},
      {"A long text that has not enough room for all of its words, so that it ends with three dots in the middle of it",
       {20, 290, 460, 80},
       24},
  };
  material->outlineWidth = 0.08f;
  material->shadowColor = {0, 0, 0, 0.6f};
  material->shadowSoftness = 0.1f;
  // The loop puts one of these two into the member that Draw reads, so both are kept here.
  const auto decorated = material, plain = New<FontMaterial>();
  style.overflow = TextOverflow::Ellipsis;
  for (const Piece& piece : pieces) {
    style.size = piece.size;
    style.color = piece.decorated ? Color{1, 0.85f, 0.2f, 1} : kWhite;
    material = piece.decorated ? decorated : plain;
    // Earlier pieces stay on the canvas. Only the difference from this copy belongs to the present
    // one.
    const Canvas before = canvas;
    Draw(piece.text, piece.area);
    int inside = 0, outside = 0;
    // Outline and shadow reach beyond the letters: at size 90 they may go 90 * 0.2 = 18 pixels
    // past the area, plain text only one.
    const float border = piece.decorated ? piece.size * 0.2f : 1;
    for (int y = 0; y < 1000; ++y) {
      for (int x = 0; x < 1000; ++x) {
        if (canvas.At(x, y) == before.At(x, y)) continue;
        const Vector2 point{static_cast<float>(x), static_cast<float>(y)};
        const Rect& a = piece.area;
        const Rect around{a.x - border, a.y - border, a.width + 2 * border, a.height + 2 * border};
        ++(around.Contains(point) ? inside : outside);
      }
    }
    // At least four percent of the area must have changed, for example 4608 pixels of 960 by 120,
    // so that a text that is missing or far too small is noticed.
    EXPECT_GT(inside, piece.area.width * piece.area.height * 0.04f) << piece.text;
    EXPECT_EQ(outside, 0) << piece.text;
  }
  if (const char* path = std::getenv("TEXT_PICTURE")) canvas.Save(path);
}

}  // namespace
}  // namespace engine
