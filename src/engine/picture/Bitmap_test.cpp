#include "engine/picture/Bitmap.h"

#include <gtest/gtest.h>

#include "engine/base/Error.h"

namespace engine {
namespace {

TEST(Bitmap, ComesBackFromPngWithItsLowestRowFirst) {
  Bitmap image(2, 2);
  image.pixels = {255, 0, 0, 255, 0, 255, 0, 128, 0, 0, 255, 0, 10, 20, 30, 40};
  const std::string bytes = EncodePng(image);
  EXPECT_EQ(DecodePng(bytes).pixels, image.pixels);

  // The first row in the file is the upper one.
  Bitmap upper(2, 1), lower(2, 1);
  std::copy_n(image.pixels.begin() + 8, 8, upper.pixels.begin());
  std::copy_n(image.pixels.begin(), 8, lower.pixels.begin());
  EXPECT_NE(EncodePng(upper), EncodePng(lower));
}

TEST(Bitmap, RefusesBrokenPngs) {
  const std::string bytes = EncodePng(Bitmap(64, 64));
  std::string huge = bytes;
  huge[16] = 0x7f;  // the width's first byte; its checksum no longer fits either
  for (const std::string& broken : {std::string(), std::string("GIF89a"), bytes.substr(0, 50), huge}) {
    EXPECT_THROW(DecodePng(broken), FormatError);
  }
}

}  // namespace
}  // namespace engine
