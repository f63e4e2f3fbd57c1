/*
 * Draws small batches into a texture of 16 by 16 pixels and reads it back, to check both colours
 * and the number of calls and bytes. Add appends a rectangle as a piece of its own, Draw renders
 * the batch and fills the image, and At reads from that image. The batch keeps its contents
 * between draws, so later rectangles cover earlier ones unless a test empties it.
 */
#include "engine/picture/InterfaceBatch.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Testing.h"
#include "engine/picture/Material.h"
#include "engine/picture/TextDrawing.h"
#include "engine/picture/Texture.h"
#include "engine/text/FontMaterial.h"
#include "engine/text/TextLayout.h"

namespace engine {
namespace {

constexpr int kSize = 16;

// Draws rectangles in coordinates from 0 to 16 onto a black target of as many pixels.
class InterfaceBatchTest : public testing::Test {
 protected:
  InterfaceBatchTest() { Clear(); }
  // A test also fails when something was logged. The message reads log[0] only on failure, when
  // there is an entry.
  ~InterfaceBatchTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }

  void Clear() {
    graphics.SetTarget(target);
    graphics.Clear(&kBlack, true);
  }
  // Everything that corners can carry beside their place; uv0 takes x and y from the corner.
  InterfaceBatch::Piece& Add(Rect at, Color color, Vector4 uv0 = {0, 0, 0, InterfaceVertex::kPlain}, Vector4 uv1 = {},
                             Vector4 uv2 = {}) {
    // Indices count from the start of the whole batch, so those of a new rectangle begin behind
    // the vertices already there.
    const auto first = static_cast<uint32_t>(batch.vertices.size());
    // Clockwise like the corners of UnitSquare, since that side counts as the front.
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
      batch.vertices.push_back({Vector3(at.Min() + corner * at.Size()), PackColor(color),
                                Vector4{corner.x, corner.y, uv0.z, uv0.w}, uv1, uv2});
    }
    for (const uint32_t i : {0, 1, 2, 0, 2, 3}) batch.indices.push_back(first + i);
    batch.Changed();
    batch.pieces.push_back({.indexCount = 6});
    // The reference lasts until the next Add, which may move the pieces; tests set picture, glyphs
    // or clip on it at once.
    return batch.pieces.back();
  }
  void Draw() {
    graphics.SetTarget(target);
    // Reset before drawing, so that the counts belong to this draw alone.
    graphics.Counters() = {};
    // One unit is one pixel, with y upwards from the lower edge.
    batch.Draw(graphics, Matrix4::Orthographic(0, kSize, 0, kSize, -1, 1));
    image = target.Read();
  }
  // The colours at a place, from 0 to 100.
  std::vector<int> At(int x, int y) const {
    std::vector<int> result;
    // Percentages hide small differences in rounding: 127 and 128 both give 50.
    for (int i = 0; i < 3; ++i) result.push_back(static_cast<int>(std::lround(image.At(x, y)[i] / 2.55)));
    return result;
  }

  TestApp test;
  Graphics& graphics = Graphics::Current();
  RenderTexture target{kSize, kSize, {.depth = true}};
  InterfaceBatch batch;
  Bitmap image;
};

constexpr Rect kAll{0, 0, kSize, kSize};
constexpr Color kRed{1, 0, 0, 1};
using Rgb = std::vector<int>;

TEST_F(InterfaceBatchTest, DrawsInOrderWithFewCalls) {
  auto picture = New<Texture>(1, 1);
  picture->SetPixels(0, 0, 1, 1, std::vector<uint8_t>{0, 255, 0, 255}.data(), 4);
  auto glyphs = New<Texture>(1, 1, TextureOptions{.format = TextureFormat::Mask});
  // A distance of 200 / 255, about 0.78, lies above the edge at 0.5, so the letter fills its whole
  // rectangle.
  glyphs->SetPixels(0, 0, 1, 1, std::vector<uint8_t>{200}.data(), 1);

  Add({0, 0, 8, 16}, kRed);
  Add({4, 0, 8, 16}, kWhite, {}).picture = picture;
  Add({8, 0, 4, 16}, {0, 0, 1, 1}, {0, 0, 0, InterfaceVertex::Letter(0.5f)}).glyphs = glyphs;
  Add({0, 0, 16, 4}, {1, 1, 1, 0.5f});
  Draw();
  // The four pieces have the same material and no clip, and no two of them name different pictures
  // or glyphs.
  EXPECT_EQ(graphics.Counters().draws, 1);
  EXPECT_EQ(At(2, 8), (Rgb{100, 0, 0}));
  EXPECT_EQ(At(6, 8), (Rgb{0, 100, 0}));
  EXPECT_EQ(At(10, 8), (Rgb{0, 0, 100}));
  // White at half alpha over red: red stays full, the others rise to half.
  EXPECT_EQ(At(2, 2), (Rgb{100, 50, 50}));

  // Another picture needs another call.
  Add({0, 0, 1, 1}, kWhite, {}).picture = New<Texture>(1, 1);
  Draw();
  // The fifth piece names a picture other than that of the running call, so it can't join.
  EXPECT_EQ(graphics.Counters().draws, 2);
}

TEST_F(InterfaceBatchTest, UploadsOnlyWhatChanged) {
  for (int i = 0; i < 10; ++i) Add(kAll, kRed);
  Draw();
  batch.Changed();
  Draw();
  // Ten rectangles have 40 vertices and 60 indices. Changed sends them all, though their contents
  // are the same.
  EXPECT_EQ(graphics.Counters().uploadedBytes, 40 * sizeof(InterfaceVertex) + 60 * sizeof(uint32_t));
  Draw();
  EXPECT_EQ(graphics.Counters().uploadedBytes, 0u);

  // The last rectangle is drawn on top, so its four vertices alone decide the visible colour.
  for (size_t i = 36; i < 40; ++i) batch.vertices[i].color = PackColor({0, 0, 1, 1});
  batch.VerticesChanged(36, 4);
  Draw();
  EXPECT_EQ(graphics.Counters().uploadedBytes, 4 * sizeof(InterfaceVertex));
  EXPECT_EQ(At(8, 8), (Rgb{0, 0, 100}));
}

// Red has a grey of 30. A tint of magnitude 0.5 mixes half blue into red. The dodge fits a
// division by 1 - 0.5: grey 30 becomes 60, while full red stays at 100 and zeros stay zero. In the
// last case both w are 0, so tint and dodge do nothing.
TEST_F(InterfaceBatchTest, AppliesGreyTintAndDodge) {
  const struct {
    Vector4 uv0, uv1, uv2;
    Rgb expected;
  } cases[] = {
      {{0, 0, 1, -1}, {}, {}, {30, 30, 30}},
      {{0, 0, 0, -1}, {0, 0, 1, 0.5f}, {}, {50, 0, 50}},
      {{0, 0, 0, -1}, {}, {1, 1, 1, 0.5f}, {100, 0, 0}},
      {{0, 0, 1, -1}, {}, {1, 1, 1, 0.5f}, {60, 60, 60}},
      {{0, 0, 1, -1}, {0, 0, 1, 0}, {1, 1, 1, 0}, {30, 30, 30}},
  };
  for (const auto& c : cases) {
    // The cases pile up in the batch; each covers the target opaquely, so the latest one is what
    // is read.
    Add(kAll, kRed, c.uv0, c.uv1, c.uv2);
    Draw();
    EXPECT_EQ(At(8, 8), c.expected);
  }
}

TEST_F(InterfaceBatchTest, LettersGrowAndSoftenByTheirEdge) {
  auto glyphs = New<Texture>(2, 1, TextureOptions{.format = TextureFormat::Mask});
  glyphs->SetPixels(0, 0, 2, 1, std::vector<uint8_t>{255, 0}.data(), 2);  // the distance falls from left to right
  // Counts lit pixels along row 8 from the left, those above 95 as full and those above 5 as
  // partly lit.
  const auto litPixels = [&](float edge, float softness) {
    Clear();
    batch.vertices.clear();
    batch.indices.clear();
    batch.pieces.clear();
    Add(kAll, kWhite, {0, 0, 0, InterfaceVertex::Letter(edge, softness)}).glyphs = glyphs;
    Draw();
    int full = 0, partly = 0;
    for (int x = 0; x < kSize; ++x) {
      const int value = At(x, 8)[0];
      // The first dark pixel sets x to the end and so leaves the loop; the count relies on the
      // letter starting at the left edge.
      ++(value > 95 ? full : value > 5 ? partly : x = kSize);
    }
    return std::pair(full, partly);
  };
  const auto [face, faceEdge] = litPixels(0.5f, 0);
  const auto [wide, wideEdge] = litPixels(0.3f, 0);
  const auto [soft, softEdge] = litPixels(0.5f, 0.5f);
  // The distance passes 0.5 halfway between the two texels, at x = 8. Half of the partly lit
  // pixels count as covered.
  EXPECT_NEAR(face + faceEdge / 2, 8, 1);
  EXPECT_LE(faceEdge, 2);
  // A lower level is reached farther to the right, which widens the letter.
  EXPECT_GT(wide, face);
  EXPECT_GT(softEdge, faceEdge + 2);
}

TEST_F(InterfaceBatchTest, DrawsTextsAndTakesOverNewLetters) {
  // Adds up the red of all pixels, where a fully covered one counts 100, as a measure of how much
  // ink a text leaves.
  const auto ink = [&](const char* text) {
    Clear();
    TextLayout layout;
    layout.Set(text, {.size = 16});
    layout.Arrange(kAll);
    batch.vertices.clear();
    batch.indices.clear();
    FontMaterial look;
    look.faceColor = kRed;
    AddText(layout.Quads(), 0, look, batch.vertices, batch.indices);
    // One piece spans all indices, as the letters share one look.
    batch.pieces = {{.indexCount = batch.indices.size(), .glyphs = GlyphPage(0)}};
    // Vertices, indices and pieces were all replaced, so reporting changed vertices wouldn't be
    // enough.
    batch.Changed();
    Draw();
    int sum = 0;
    for (int y = 0; y < kSize; ++y) {
      for (int x = 0; x < kSize; ++x) sum += At(x, y)[0];
    }
    return sum;
  };
  const int dot = ink("."), bar = ink("I"), wide = ink("M");
  EXPECT_GT(dot, 100);
  EXPECT_GT(bar, dot * 2);
  EXPECT_GT(wide, bar * 2);
  // The whole target would be 25600, so this excludes a letter drawn as a filled box.
  EXPECT_LT(wide, 10000);
}

TEST_F(InterfaceBatchTest, Clips) {
  Add(kAll, kRed).clip = Rect{4, 4, 4, 4};
  Draw();
  EXPECT_EQ(At(4, 4), (Rgb{100, 0, 0}));
  EXPECT_EQ(At(7, 7), (Rgb{100, 0, 0}));
  // The clip goes from 4 to 8 and pixel 7 is the last inside. This and the next check look one
  // pixel beyond its right and left edges.
  EXPECT_EQ(At(8, 7), (Rgb{0, 0, 0}));
  EXPECT_EQ(At(3, 4), (Rgb{0, 0, 0}));
}

}  // namespace
}  // namespace engine
