/*
 * Turns textures into bitmaps and PNG bytes and back, and makes cut or coloured copies. Reading
 * goes through Copy, which draws a region into a render texture that can be read back.
 * DecompressTexture2D then takes alpha out of the colours, and GetBytes and Colorize build on its
 * result.
 */
#include "core/content/ImageExtensions.h"

#include <cmath>

#include "engine/picture/Drawing.h"
#include "engine/picture/Graphics.h"

using namespace engine;

namespace vantor {

namespace {

constexpr engine::Rect kWhole{0, 0, 1, 1};

// The region is in fractions of the texture, and the size is rounded to whole pixels: half of a
// width of 5 gives 3.
Ptr<engine::RenderTexture> Copy(const Ptr<Texture>& texture, const engine::Rect& region) {
  const auto pixels = [](int whole, float part) {
    return static_cast<int>(std::lround(static_cast<float>(whole) * part));
  };
  auto copy = engine::New<engine::RenderTexture>(pixels(texture->Width(), region.width),
                                                 pixels(texture->Height(), region.height));
  engine::CopyRegion(engine::Graphics::Current(), texture, region, *copy);
  return copy;
}

// Multiplies red, green and blue.
void Scale(uint8_t* pixel, float red, float green, float blue) {
  const float factors[] = {red, green, blue};
  for (int i = 0; i < 3; ++i) {
    // The limits come before the cast, as a float beyond 255 doesn't fit the byte: 200 times 2
    // gives 255.
    pixel[i] = static_cast<uint8_t>(std::lround(std::clamp(static_cast<float>(pixel[i]) * factors[i], 0.0f, 255.0f)));
  }
}

}  // namespace

std::string GetBytes(const Ptr<Texture>& texture) { return engine::EncodePng(DecompressTexture2D(texture)); }

Ptr<Texture> LoadTexture(std::string_view bytes) {
  return bytes.empty() ? nullptr : engine::New<Texture>(engine::DecodePng(bytes));
}

Ptr<Texture> GetSpecificTexture(const Ptr<engine::Sprite>& sprite) {
  if (!sprite || !sprite->GetTexture()) return {};
  // A sprite that covers its whole texture gives that very texture and no copy, so a change to it
  // would show in both.
  return sprite->Uv() == kWhole ? sprite->GetTexture() : Copy(sprite->GetTexture(), sprite->Uv());
}

engine::Bitmap DecompressTexture2D(const Ptr<Texture>& source) {
  engine::Bitmap image = Copy(source, kWhole)->Read();
  // Four bytes make a pixel, with alpha last. At alpha 51 the factor is 5, so a stored 51 becomes
  // 255 again. Alpha 0 gets factor 0, which avoids a division by zero and leaves black.
  for (size_t i = 0; i < image.pixels.size(); i += 4) {
    // Textures have their colours multiplied with alpha, pictures don't.
    const float factor = image.pixels[i + 3] != 0 ? 255.0f / image.pixels[i + 3] : 0;
    Scale(&image.pixels[i], factor, factor, factor);
  }
  return image;
}

Ptr<Texture> Colorize(const Ptr<Texture>& texture, engine::Color c) {
  if (!texture) return {};
  engine::Bitmap image = DecompressTexture2D(texture);
  for (size_t i = 0; i < image.pixels.size(); i += 4) Scale(&image.pixels[i], c.r, c.g, c.b);
  return engine::New<Texture>(std::move(image));
}

}  // namespace vantor
