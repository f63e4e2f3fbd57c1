/*
 * Tests uploads, loading and multisampling by copying textures into a small RenderTexture and
 * reading its pixels back. Each test has its own TestApp, and two of them also expect its log to
 * stay empty.
 */
#include "engine/picture/Texture.h"

#include <gtest/gtest.h>

#include <atomic>

#include "engine/base/Testing.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Graphics.h"

namespace engine {
namespace {

using Bytes = std::vector<uint8_t>;

// The four bytes of a pixel, copied from its first byte on.
Bytes PixelAt(const Bitmap& image, int x, int y) { return {image.At(x, y), image.At(x, y) + 4}; }

TEST(Texture, TakesUpdatesOfRegionsBeforeAndAfterItIsDrawn) {
  TestApp test;
  auto texture = New<Texture>(4, 4, TextureOptions{.smooth = false});
  const Bytes red = {255, 0, 0, 255}, green = {0, 255, 0, 255};
  // Nothing has been drawn yet, so this pixel waits in main memory.
  texture->SetPixels(1, 2, 1, 1, red.data(), 4);

  RenderTexture copy(4, 4);
  Graphics& graphics = Graphics::Current();
  const auto other = New<Texture>(1, 1);
  // Copying another texture first makes sure that the next copy has to bind its own and that no
  // old pixels are left to pass the check.
  CopyRegion(graphics, other, {0, 0, 1, 1}, copy);
  CopyRegion(graphics, texture, {0, 0, 1, 1}, copy);
  EXPECT_EQ(PixelAt(copy.Read(), 1, 2), red);
  CopyRegion(graphics, other, {0, 0, 1, 1}, copy);

  // The texture is on the card by now, so this takes the other way through SetPixels.
  texture->SetPixels(3, 0, 1, 1, green.data(), 4);
  CopyRegion(graphics, texture, {0, 0, 1, 1}, copy);
  const Bitmap image = copy.Read();
  EXPECT_EQ(PixelAt(image, 1, 2), red);
  EXPECT_EQ(PixelAt(image, 3, 0), green);
  EXPECT_EQ(PixelAt(image, 0, 0), (Bytes{0, 0, 0, 0}));

  // Two pixels from x = 3 would end at 5, beyond the width of 4.
  EXPECT_THROW(texture->SetPixels(3, 3, 2, 1, red.data(), 4), ArgumentOutOfRangeError);
  EXPECT_EQ(test.log.size(), 0u);
}

TEST(Texture, IsLoadedOnceWhenDrawnOrBefore) {
  TestApp test;
  for (const bool isPrepared : {false, true}) {
    // Atomic, because after Prepare() the function runs on a worker thread.
    std::atomic<int> loads = 0;
    auto texture = New<Texture>(2, 1, [&] {
      ++loads;
      Bitmap image(2, 1);
      // The second pixel has alpha 128, so 200 * 128 / 255 gives about 100, and likewise 100 gives
      // 50 and 50 gives 25.
      image.pixels = {200, 100, 50, 255, 200, 100, 50, 128};
      return image;
    });
    EXPECT_EQ(loads, 0);
    if (isPrepared) texture->Prepare();
    RenderTexture copy(2, 1);
    // The second copy must use the pixels already uploaded.
    for (int i = 0; i < 2; ++i) CopyRegion(Graphics::Current(), texture, {0, 0, 1, 1}, copy);
    EXPECT_EQ(loads, 1);
    // Colours are multiplied with alpha.
    EXPECT_EQ(copy.Read().pixels, (Bytes{200, 100, 50, 255, 100, 50, 25, 128}));
  }
}

TEST(RenderTexture, ShowsWhatWasDrawnWithSeveralSamples) {
  TestApp test;
  Graphics& graphics = Graphics::Current();
  auto smooth = New<RenderTexture>(8, 8, RenderTexture::Needs{.depth = true, .samples = 4});
  graphics.SetTarget(*smooth);
  const Color color{1, 0.5f, 0, 1};
  graphics.Clear(&color, true);
  RenderTexture copy(2, 2);
  // Using the texture as a source has to bring the samples together first.
  CopyRegion(graphics, smooth, {0, 0, 0.5f, 0.5f}, copy);
  // Half of 255 is 127.5, which is rounded up to 128.
  EXPECT_EQ(PixelAt(copy.Read(), 1, 1), (Bytes{255, 128, 0, 255}));
  EXPECT_EQ(test.log.size(), 0u);
}

}  // namespace
}  // namespace engine
