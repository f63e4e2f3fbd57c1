/*
 * Converts between Bitmap and PNG through libpng's simplified interface, in memory, with thin
 * wrappers for files around it. PNG stores the upper row first and Bitmap the lowest, so reading
 * and writing both pass a negative row stride, which makes libpng walk the pixels from the last
 * row to the first. Both strides must keep the same sign, or pictures come back upside down.
 */
#include "engine/picture/Bitmap.h"

#include <png.h>

#include <array>
#include <fstream>

#include "engine/base/Error.h"
#include "engine/system/Files.h"

namespace engine {

// Rounds to the nearest value: 200 with alpha 128 gives (25600 + 127) / 255 = 100. A second call
// would darken the colours again, so it may run only once for each picture.
void Bitmap::Premultiply() {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const unsigned alpha = pixels[i + 3];
    if (alpha == 255) continue;
    for (size_t c = 0; c < 3; ++c) pixels[i + c] = static_cast<uint8_t>((pixels[i + c] * alpha + 127) / 255);
  }
}

Bitmap DecodePng(std::string_view bytes) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  // Throws in every case, so the code after a failed check isn't reached. It also releases what
  // libpng holds once reading has begun. The message stays empty when the refusal is our own, as
  // for the size.
  const auto fail = [&png](const char* what) {
    const std::string message = png.message;
    png_image_free(&png);
    throw FormatError(std::string(what) + (message.empty() ? "" : ": " + message));
  };
  if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) fail("Not a PNG picture");
  // Checked before the pixels are allocated, so a header can ask for 16384 * 16384 * 4 bytes, 1
  // GiB, at most.
  constexpr png_uint_32 kLargest = 16384;
  if (png.width > kLargest || png.height > kLargest) fail("The picture is too large");
  png.format = PNG_FORMAT_RGBA;
  Bitmap image(static_cast<int>(png.width), static_cast<int>(png.height));
  if (!png_image_finish_read(&png, nullptr, image.pixels.data(), -image.width * 4, nullptr)) fail("Broken PNG picture");
  return image;
}

std::string EncodePng(const Bitmap& image) {
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  png.width = static_cast<png_uint_32>(image.width);
  png.height = static_cast<png_uint_32>(image.height);
  png.format = PNG_FORMAT_RGBA;
  png.flags = PNG_IMAGE_FLAG_FAST;  // a picture is written while a frame waits
  // The macro gives an upper bound from the width, height and format set above, so one pass is
  // enough. The size goes in as the room there is and comes back as the bytes used.
  std::string bytes(PNG_IMAGE_PNG_SIZE_MAX(png), '\0');
  png_alloc_size_t size = bytes.size();
  if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, image.pixels.data(), -image.width * 4, nullptr)) {
    throw InvalidOperationError(std::string("The picture can't be written: ") + png.message);
  }
  bytes.resize(size);
  return bytes;
}

Bitmap LoadPng(const std::filesystem::path& path) {
  const std::optional<std::string> bytes = ReadBytes(path);
  if (!bytes) throw FileError("There is no picture " + path.string());
  try {
    return DecodePng(*bytes);
  } catch (const FormatError& error) {
    throw FormatError(path.string() + ": " + error.Message());
  }
}

std::pair<int, int> SizeOfPng(const std::filesystem::path& path) {
  // Stays zero when the file can't be opened, so a missing file fails the signature check and
  // throws FormatError, not FileError as in LoadPng.
  std::array<uint8_t, 24> head{};
  std::ifstream(path, std::ios::binary).read(reinterpret_cast<char*>(head.data()), head.size());
  // PNG numbers have their highest byte first: 0, 0, 1, 44 is 300. One with the top bit set turns
  // negative and is refused below.
  const auto number = [&head](size_t at) {
    return head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3];
  };
  const int width = number(16), height = number(20);
  const bool isPng = png_sig_cmp(head.data(), 0, 8) == 0;
  if (!isPng || width < 1 || height < 1) throw FormatError(path.string() + ": Not a PNG picture");
  return {width, height};
}

void SavePng(const std::filesystem::path& path, const Bitmap& image) {
  const std::string bytes = EncodePng(image);
  std::ofstream file(path, std::ios::binary);
  // Flushed before the check, so that an error in writing the last buffered bytes is noticed too.
  file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush();
  if (!file) throw FileError("Can't write " + path.string());
}

}  // namespace engine
