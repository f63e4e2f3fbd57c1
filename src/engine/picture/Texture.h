#pragma once

#include <functional>

#include "engine/content/DataAsset.h"
#include "engine/picture/Bitmap.h"

namespace engine {

class Graphics;

enum class TextureFormat {
  Color,  // red, green, blue and alpha, 8 bits each: sRGB values, multiplied with alpha
  Mask,   // one plain number of 8 bits, which shaders read as red
};

struct TextureOptions {
  TextureFormat format = TextureFormat::Color;
  bool smooth = true;  // between pixels; otherwise the nearest one counts
  bool repeat = false;
  bool mipmaps = false;
};

// A picture that shaders read. Its pixels wait in main memory until something that is really drawn uses it. The lower
// left corner has the coordinates (0, 0), the upper right one (1, 1).
class Texture : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  Texture(int width, int height, TextureOptions options = {});
  explicit Texture(Bitmap image, TextureOptions options = {});
  // Loaded at its first use, with the size that is already known.
  Texture(int width, int height, std::function<Bitmap()> load, TextureOptions options = {});
  // Of a PNG file, which is read when the texture is drawn. Throws FormatError when it isn't one.
  static Ptr<Texture> FromFile(const std::filesystem::path& file, TextureOptions options = {});
  ~Texture() override;

  // One white pixel, which stands in for an absent texture.
  static Texture& White();

  int Width() const noexcept { return _width; }
  int Height() const noexcept { return _height; }
  const TextureOptions& Options() const noexcept { return _options; }

  // Lets another thread load it before its first use.
  void Prepare();
  // Replaces a region. The rows of `pixels` are that of the texture's format and lie `stride` bytes apart.
  void SetPixels(int x, int y, int width, int height, const uint8_t* pixels, size_t stride);

  // For drawing: the texture's name on the graphics card, with all pixels there.
  virtual uint32_t Use(Graphics& graphics);

 protected:
  void Make(Graphics& graphics);
  size_t PixelSize() const noexcept { return _options.format == TextureFormat::Color ? 4 : 1; }

  int _width, _height;
  TextureOptions _options;
  Ref<Graphics> _graphics;  // where it was made
  uint32_t _name = 0;

 private:
  std::vector<uint8_t> _pixels;  // until they are on the graphics card
  std::function<Bitmap()> _load;
  bool _mipmapsOld = false;
};

// A texture that can be drawn into, on the graphics card only.
class RenderTexture : public Texture {
 public:
  struct Needs {
    bool depth = false;
    int samples = 1;  // for smooth edges
  };
  RenderTexture(int width, int height) : RenderTexture(width, height, Needs()) {}
  RenderTexture(int width, int height, Needs needs);
  ~RenderTexture() override;

  uint32_t Use(Graphics& graphics) override;
  // For drawing: the frame buffer to draw into. What was drawn before stays.
  uint32_t Target(Graphics& graphics);
  // For copying: the frame buffer that has what was drawn, one colour for each pixel.
  uint32_t Finished(Graphics& graphics);
  // The picture is done: its colours stay, and whoever draws into it anew clears it first. A phone's graphics card then
  // never writes the rest to memory.
  void Close(Graphics& graphics);
  // What was drawn, in main memory.
  Bitmap Read();

 private:
  void MakeTargets(Graphics& graphics);

  Needs _needs;
  uint32_t _frame = 0, _samplesFrame = 0, _samplesColor = 0, _depth = 0;
  bool _resolved = true;
};

}  // namespace engine
