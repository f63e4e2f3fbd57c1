/*
 * Mirrors the state of the OpenGL ES context and leaves out calls that would change nothing. The
 * setters compare with the remembered values first, so these must agree with the driver: the
 * constructor brings both into line, and the Forget methods do so after a name was freed.
 * SetTarget goes through SetTargetFrame, which also resets viewport and scissor, so a clip for
 * part of a target has to be set after it.
 */
#include "engine/picture/Graphics.h"

#include <GLES3/gl3.h>

#include <string_view>

#include "engine/base/App.h"
#include "engine/picture/Texture.h"
#include "engine/picture/Window.h"

namespace engine {

namespace {

void Switch(GLenum capability, bool on) {
  if (on) {
    glEnable(capability);
  } else {
    glDisable(capability);
  }
}

// Colours come already multiplied with alpha, so Alpha takes the source with factor one. Red at
// half alpha arrives as (0.5, 0, 0, 0.5) and over white gives (1, 0.5, 0.5). With Off the old
// function stays set, as it has no effect.
void ApplyBlend(Blend blend) {
  Switch(GL_BLEND, blend != Blend::Off);
  if (blend == Blend::Alpha) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  if (blend == Blend::Add) glBlendFunc(GL_ONE, GL_ONE);
  if (blend == Blend::Multiply) glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
}

void ApplyDepthTest(DepthTest test) {
  // In the order of DepthTest, whose values are the indices; a new value there needs its place
  // here.
  constexpr GLenum kFunctions[] = {GL_ALWAYS, GL_LESS, GL_LEQUAL, GL_GREATER};
  glDepthFunc(kFunctions[static_cast<int>(test)]);
}

struct Holder {
  Ptr<Graphics> graphics = New<Graphics>();
};

}  // namespace

uint32_t PackColor(Color color) {
  // Clamping comes first, as a value above 1 would spill into the next byte. 0.5 becomes 127.5 and
  // is rounded to 128, so unpacking gives about 0.502.
  const auto pack = [](float value) { return static_cast<uint32_t>(std::lround(Clamp01(value) * 255)); };
  return pack(color.r) | pack(color.g) << 8 | pack(color.b) << 16 | pack(color.a) << 24;
}

Color UnpackColor(uint32_t packed) {
  const auto unpack = [packed](int shift) { return static_cast<float>(packed >> shift & 0xff) / 255; };
  return {unpack(0), unpack(8), unpack(16), unpack(24)};
}

Graphics& Graphics::Current() { return *App::Current().Static<Holder>().graphics; }

Graphics::Graphics() {
  // The context has to exist before the first gl call below.
  Window::Current().MakeContext();
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  _software =
      renderer.find("llvmpipe") != std::string_view::npos || renderer.find("softpipe") != std::string_view::npos;
  // Rows of pixels follow each other without padding. With the default of 4, a row of three pixels
  // of one byte would be read as four bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glDisable(GL_DITHER);
  glEnable(GL_DEPTH_TEST);
  glFrontFace(GL_CW);
  // Has an effect only while a state with depthBias switches the offset on.
  glPolygonOffset(1.5f, 2);
  // The driver's first state and this one agree from here on.
  _state = {.blend = Blend::Add, .cull = Cull::Front, .depth = DepthTest::Greater};
  _state.depthBias = true;
  // The state assumed above differs from the default in blend, cull, depth and depthBias, so
  // SetState really sends these four. Both write masks are on in a new context, as they are in the
  // default state.
  SetState({});
}

Graphics::~Graphics() = default;

void Graphics::SetTarget(RenderTexture& target) {
  SetTargetFrame(target.Target(*this), target.Width(), target.Height());
}

void Graphics::SetTargetFrame(uint32_t frame, int width, int height) {
  // The viewport is set even when the frame stays the same, since a user may have narrowed it in
  // between.
  if (_frame != frame) glBindFramebuffer(GL_FRAMEBUFFER, _frame = frame);
  _targetWidth = width;
  _targetHeight = height;
  SetViewport(0, 0, width, height);
  ClearScissor();
}

void Graphics::Copy(uint32_t from, int fromWidth, int fromHeight, uint32_t to, int toWidth, int toHeight) {
  const bool scissor = _scissorOn;
  // A scissor would cut off the copy, too.
  if (scissor) glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  const bool same = fromWidth == toWidth && fromHeight == toHeight;
  glBlitFramebuffer(0, 0, fromWidth, fromHeight, 0, 0, toWidth, toHeight, GL_COLOR_BUFFER_BIT,
                    same ? GL_NEAREST : GL_LINEAR);
  // Binds both the reading and the drawing side again, so _frame holds true without having been
  // changed.
  glBindFramebuffer(GL_FRAMEBUFFER, _frame);
  if (scissor) glEnable(GL_SCISSOR_TEST);
}

void Graphics::SetViewport(int x, int y, int width, int height) {
  const std::array<int, 4> viewport{x, y, width, height};
  if (_viewport == viewport) return;
  _viewport = viewport;
  glViewport(x, y, width, height);
}

void Graphics::SetScissor(int x, int y, int width, int height) {
  const std::array<int, 4> scissor{x, y, width, height};
  if (!_scissorOn) glEnable(GL_SCISSOR_TEST);
  // The rectangle outlives ClearScissor, so setting the same one again only switches the test on.
  if (_scissor != scissor) glScissor(x, y, width, height);
  _scissorOn = true;
  _scissor = scissor;
}

void Graphics::ClearScissor() {
  if (_scissorOn) glDisable(GL_SCISSOR_TEST);
  _scissorOn = false;
}

// Sends just the fields that differ. A new field of RenderState needs a line here, or it would be
// remembered without reaching the driver.
void Graphics::SetState(const RenderState& state) {
  if (state == _state) return;
  if (state.blend != _state.blend) ApplyBlend(state.blend);
  if (state.cull != _state.cull) {
    Switch(GL_CULL_FACE, state.cull != Cull::Off);
    if (state.cull != Cull::Off) glCullFace(state.cull == Cull::Back ? GL_BACK : GL_FRONT);
  }
  if (state.depth != _state.depth) ApplyDepthTest(state.depth);
  if (state.writeDepth != _state.writeDepth) glDepthMask(state.writeDepth);
  if (state.writeColor != _state.writeColor) {
    const GLboolean on = state.writeColor;
    glColorMask(on, on, on, on);
  }
  if (state.depthBias != _state.depthBias) Switch(GL_POLYGON_OFFSET_FILL, state.depthBias);
  _state = state;
}

// The write masks hold for clearing as well, so both are switched on first and stay on afterwards.
// Without a colour, or with depth false, that part of the target keeps its contents. A scissor
// that is on limits the clearing to its rectangle.
void Graphics::Clear(const Color* color, bool depth) {
  RenderState state = _state;
  state.writeColor = state.writeDepth = true;
  SetState(state);
  GLbitfield what = 0;
  if (color != nullptr) {
    // Multiplied with alpha like the drawn colours: (1, 0, 0, 0.5) is stored as (0.5, 0, 0, 0.5).
    glClearColor(color->r * color->a, color->g * color->a, color->b * color->a, color->a);
    what |= GL_COLOR_BUFFER_BIT;
  }
  if (depth) what |= GL_DEPTH_BUFFER_BIT;
  if (what != 0) glClear(what);
}

void Graphics::UseProgram(uint32_t program) {
  if (_program != program) glUseProgram(_program = program);
}

void Graphics::BindArray(uint32_t array) {
  if (_array != array) glBindVertexArray(_array = array);
}

void Graphics::BindTexture(int unit, uint32_t name) {
  // Filling a texture needs its unit to be the active one, too.
  if (_textures.at(static_cast<size_t>(unit)) == name && unit != kScratchUnit) return;
  // glBindTexture works on the active unit, so that one is switched first. An impossible unit has
  // already thrown in at() above.
  if (_unit != unit) glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(_unit = unit));
  glBindTexture(GL_TEXTURE_2D, _textures[static_cast<size_t>(unit)] = name);
}

void Graphics::BindTexture(int unit, Texture& texture) { BindTexture(unit, texture.Use(*this)); }

// The driver unbinds a texture when it is deleted and may give its name to a new one. If 5 were
// still remembered here, binding the new texture 5 would be skipped and the unit would stay empty.
void Graphics::ForgetTexture(uint32_t name) {
  for (uint32_t& texture : _textures) {
    if (texture == name) texture = 0;
  }
}

void Graphics::ForgetArray(uint32_t name) {
  if (_array == name) _array = 0;
}

void Graphics::ForgetFrame(uint32_t name) {
  // Deleting the bound frame buffer takes the driver back to 0, so 0 is what is bound now.
  if (_frame == name) _frame = 0;
}

}  // namespace engine
