/*
 * Sends a picture of two pixels, one opaque and one with alpha 51, through PNG, texture, colouring
 * and cutting, and compares the bytes.
 */
#include "core/content/ImageExtensions.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

using namespace engine;

namespace vantor {
namespace {

using Bytes = std::vector<uint8_t>;

TEST(ImageExtensionsTest, TurnsTexturesIntoPicturesAndBack) {
  engine::TestApp test;
  engine::Bitmap image(2, 1);
  image.pixels = {200, 100, 50, 255, 255, 0, 255, 51};
  const Ptr<Texture> texture = LoadTexture(engine::EncodePng(image));
  EXPECT_EQ(engine::DecodePng(GetBytes(texture)).pixels, image.pixels);
  // Red 255 halved is 128; multiplied with alpha 51 it is stored as 26, and reading back gives 26
  // * 5 = 130. The colour's own alpha of 0 changes nothing.
  EXPECT_EQ(DecompressTexture2D(Colorize(texture, {0.5f, 1, 0, 0})).pixels, (Bytes{100, 100, 0, 255, 130, 0, 0, 51}));

  EXPECT_EQ(GetSpecificTexture(engine::New<engine::Sprite>(texture)), texture);
  const Ptr<Texture> part =
      GetSpecificTexture(engine::New<engine::Sprite>(texture, engine::Rect{1, 0, 1, 1}, engine::Vector2{1, 1}));
  EXPECT_EQ(DecompressTexture2D(part).pixels, (Bytes{255, 0, 255, 51}));
  EXPECT_EQ(LoadTexture(""), nullptr);
}

}  // namespace
}  // namespace vantor
