#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Pixels in main memory: red, green, blue and alpha, 8 bits each. Rows go from the bottom up, like all coordinates
// here.
struct Bitmap {
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;

  Bitmap() = default;
  Bitmap(int width, int height) : width(width), height(height), pixels(static_cast<size_t>(width) * height * 4) {}

  uint8_t* At(int x, int y) { return &pixels[(static_cast<size_t>(y) * width + x) * 4]; }
  const uint8_t* At(int x, int y) const { return &pixels[(static_cast<size_t>(y) * width + x) * 4]; }

  // Multiplies the colours with their alpha, as textures want them.
  void Premultiply();
};

// Throws FormatError when the bytes aren't a sound PNG or the picture is larger than 16384 pixels a side.
Bitmap DecodePng(std::string_view bytes);
std::string EncodePng(const Bitmap& image);

Bitmap LoadPng(const std::filesystem::path& path);
// Width and height, from the file's first bytes.
std::pair<int, int> SizeOfPng(const std::filesystem::path& path);
void SavePng(const std::filesystem::path& path, const Bitmap& image);

}  // namespace engine
