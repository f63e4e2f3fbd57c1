/*
 * Moves pictures from files and memory to the graphics card through OpenGL ES, and lets others be
 * drawn there. A Texture collects pixels or a loading function until the first Use(), which makes
 * the GL texture and uploads them; from then on SetPixels writes straight to the card. A
 * RenderTexture makes its frame buffers at the first Target() or Finished(). With several samples
 * it draws into a separate buffer, and _resolved tells whether that has been copied into the
 * texture yet.
 */
#include "engine/picture/Texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <future>
#include <utility>

#include "engine/base/App.h"
#include "engine/base/Error.h"
#include "engine/base/Workers.h"
#include "engine/picture/Graphics.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

void CheckSize(int width, int height) {
  if (width < 1 || height < 1) throw ArgumentOutOfRangeError("width", "A texture has at least one pixel.");
}

}  // namespace

void Texture::Describe(TypeBuilder& type) { type.Class<Texture>().Base<DataAsset>(); }

Texture::Texture(int width, int height, TextureOptions options) : _width(width), _height(height), _options(options) {
  CheckSize(width, height);
}

Texture::Texture(Bitmap image, TextureOptions options) : Texture(image.width, image.height, options) {
  if (options.format != TextureFormat::Color) throw ArgumentError("A picture makes a texture of colours.", "options");
  image.Premultiply();
  _pixels = std::move(image.pixels);
}

Texture::Texture(int width, int height, std::function<Bitmap()> load, TextureOptions options)
    : Texture(width, height, options) {
  // Multiplying with alpha is part of the loading function, so after Prepare() it happens on the
  // worker thread too.
  _load = [load = std::move(load)] {
    Bitmap image = load();
    image.Premultiply();
    return image;
  };
}

Ptr<Texture> Texture::FromFile(const std::filesystem::path& file, TextureOptions options) {
  // The size is read at once, so it is known before any pixels are loaded.
  const auto [width, height] = SizeOfPng(file);
  return New<Texture>(width, height, [file] { return LoadPng(file); }, options);
}

Texture& Texture::White() {
  struct Holder {
    Ptr<Texture> texture = New<Texture>(1, 1);
    Holder() { texture->SetPixels(0, 0, 1, 1, std::array<uint8_t, 4>{255, 255, 255, 255}.data(), 4); }
  };
  return *App::Current().Static<Holder>().texture;
}

Texture::~Texture() {
  Graphics* graphics = _graphics.Get();
  if (graphics == nullptr || _name == 0) return;
  // GL may give a deleted name to the next texture, so Graphics has to forget it first or it could
  // take the new one for already bound.
  graphics->ForgetTexture(_name);
  glDeleteTextures(1, &_name);
}

void Texture::Prepare() {
  if (!_load) return;
  // A std::function must be copyable, but tasks and futures can only be moved, hence the shared
  // pointers. The new _load waits for the worker's result, and an error while loading is thrown
  // there, in Use().
  const auto loading = std::make_shared<std::packaged_task<Bitmap()>>(std::exchange(_load, nullptr));
  _load = [image = std::make_shared<std::future<Bitmap>>(loading->get_future())] { return image->get(); };
  App::Current().Workers().Run([loading] { (*loading)(); });
}

void Texture::SetPixels(int x, int y, int width, int height, const uint8_t* pixels, size_t stride) {
  if (width <= 0 || height <= 0) return;
  if (x < 0 || y < 0 || x + width > _width || y + height > _height) {
    throw ArgumentOutOfRangeError("x", "The region lies outside of the texture.");
  }
  const size_t row = static_cast<size_t>(width) * PixelSize();
  if (Graphics* graphics = _graphics.Get(); graphics != nullptr && _name != 0) {
    graphics->BindTexture(Graphics::kScratchUnit, _name);
    // GL counts this length in pixels: a stride of 16 bytes is 4 pixels of colour. It is set back
    // to 0 because it would hold for later uploads as well.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, static_cast<GLint>(stride / PixelSize()));
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, _options.format == TextureFormat::Color ? GL_RGBA : GL_RED,
                    GL_UNSIGNED_BYTE, pixels);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    graphics->Counters().uploadedBytes += row * static_cast<size_t>(height);
    // Smaller levels are made in Use(), so many updates between two draws cost only one pass.
    _mipmapsOld = _options.mipmaps;
    return;
  }
  // New bytes are 0, so regions that were never set are clear. In a colour texture 4 pixels wide,
  // the pixel (1, 2) starts at byte (2 * 4 + 1) * 4 = 36.
  _pixels.resize(static_cast<size_t>(_width) * _height * PixelSize());
  for (int i = 0; i < height; ++i) {
    const size_t to = (static_cast<size_t>(y + i) * _width + x) * PixelSize();
    std::copy_n(pixels + static_cast<size_t>(i) * stride, row, _pixels.data() + to);
  }
}

void Texture::Make(Graphics& graphics) {
  _graphics = &graphics;
  glGenTextures(1, &_name);
  graphics.BindTexture(Graphics::kScratchUnit, _name);
  const bool color = _options.format == TextureFormat::Color;
  const int longer = std::max(_width, _height);
  // Halves the longer side down to 1: 256 gives 9 levels, 5 gives 3 (5, 2, 1).
  int levels = 1;
  while (_options.mipmaps && (longer >> levels) > 0) ++levels;
  glTexStorage2D(GL_TEXTURE_2D, levels, color ? GL_RGBA8 : GL_R8, _width, _height);
  const GLint between = _options.smooth ? GL_LINEAR : GL_NEAREST;
  const GLint edge = _options.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, between);
  // With mipmaps a shrunken picture is always smoothed, even if smooth is off.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : between);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
}

uint32_t Texture::Use(Graphics& graphics) {
  if (_name == 0) {
    if (_load) {
      // The function is taken out before it is called, so it runs at most once, even if it throws.
      Bitmap image = std::exchange(_load, nullptr)();
      if (image.width != _width || image.height != _height) throw FormatError("A picture's size has changed.");
      _pixels = std::move(image.pixels);
    }
    Make(graphics);
    // Storage made by GL has undefined contents, so a texture without pixels is filled with zeros.
    _pixels.resize(static_cast<size_t>(_width) * _height * PixelSize());
    SetPixels(0, 0, _width, _height, _pixels.data(), static_cast<size_t>(_width) * PixelSize());
    _pixels = {};
  }
  if (std::exchange(_mipmapsOld, false)) {
    graphics.BindTexture(Graphics::kScratchUnit, _name);
    glGenerateMipmap(GL_TEXTURE_2D);
  }
  return _name;
}

RenderTexture::RenderTexture(int width, int height, Needs needs) : Texture(width, height), _needs(needs) {}

RenderTexture::~RenderTexture() {
  Graphics* graphics = _graphics.Get();
  if (graphics == nullptr || _frame == 0) return;
  // Names may still be 0 here, which GL ignores when deleting. The texture itself is deleted by
  // the base class.
  const GLuint frames[] = {_frame, _samplesFrame}, buffers[] = {_samplesColor, _depth};
  for (const GLuint frame : frames) graphics->ForgetFrame(frame);
  glDeleteFramebuffers(2, frames);
  glDeleteRenderbuffers(2, buffers);
}

void RenderTexture::MakeTargets(Graphics& graphics) {
  Make(graphics);
  GLint mostSamples = 1;
  glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
  // Asks for no more than the driver can do; 0 stands for ordinary storage, so a wish for 1 sample
  // needs no second frame buffer.
  const GLsizei samples = std::min(_needs.samples, mostSamples) > 1 ? std::min(_needs.samples, mostSamples) : 0;
  const auto attach = [&](GLuint& buffer, GLenum format, GLenum point) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, _width, _height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, point, GL_RENDERBUFFER, buffer);
  };
  const uint32_t before = graphics.TargetFrame();
  glGenFramebuffers(1, &_frame);
  glBindFramebuffer(GL_FRAMEBUFFER, _frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _name, 0);
  if (samples > 1) {
    glGenFramebuffers(1, &_samplesFrame);
    glBindFramebuffer(GL_FRAMEBUFFER, _samplesFrame);
    attach(_samplesColor, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  }
  // attach works on the frame buffer bound last, so depth goes to the one that is drawn into: that
  // with samples if there is one.
  if (_needs.depth) attach(_depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
  const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
  // The binding was changed behind the back of Graphics, so it is put back before anything can
  // throw.
  glBindFramebuffer(GL_FRAMEBUFFER, before);
  if (!complete) throw NotSupportedError("The graphics driver can't draw into a texture.");
}

uint32_t RenderTexture::Target(Graphics& graphics) {
  if (_frame == 0) MakeTargets(graphics);
  if (_samplesFrame == 0) return _frame;
  // Whoever asks for the target is expected to draw, so the texture counts as outdated from here
  // on.
  _resolved = false;
  return _samplesFrame;
}

uint32_t RenderTexture::Finished(Graphics& graphics) {
  if (_frame == 0) MakeTargets(graphics);
  // _resolved starts as true and stays so without samples, so the copy happens only after Target()
  // has given out the buffer with samples.
  if (!std::exchange(_resolved, true)) graphics.Copy(_samplesFrame, _width, _height, _frame, _width, _height);
  return _frame;
}

void RenderTexture::Close(Graphics& graphics) {
  Finished(graphics);
  constexpr GLenum kBuffers[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};
  const uint32_t drawn = _samplesFrame != 0 ? _samplesFrame : _frame;
  glBindFramebuffer(GL_FRAMEBUFFER, drawn);
  // Finished() has to run first, since this gives up the samples. Depth comes first in the list,
  // so a count of 1 drops depth alone and keeps the colour when the texture itself was drawn into.
  glInvalidateFramebuffer(GL_FRAMEBUFFER, drawn == _samplesFrame ? 2 : 1, kBuffers);
  glBindFramebuffer(GL_FRAMEBUFFER, graphics.TargetFrame());
}

uint32_t RenderTexture::Use(Graphics& graphics) {
  Finished(graphics);
  return _name;
}

Bitmap RenderTexture::Read() {
  Graphics& graphics = Graphics::Current();
  const uint32_t before = graphics.TargetFrame();
  Bitmap image(_width, _height);
  // Finished() runs before this bind takes effect, so its own changes of the binding do no harm.
  // Rows arrive from the bottom up.
  glBindFramebuffer(GL_FRAMEBUFFER, Finished(graphics));
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
  glBindFramebuffer(GL_FRAMEBUFFER, before);
  return image;
}

}  // namespace engine
