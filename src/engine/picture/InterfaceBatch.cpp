/*
 * Turns the pieces of an interface into few draw calls and keeps their triangles on the graphics
 * card. Changed and VerticesChanged only note what is out of date; the next Draw has Upload send
 * it. A full upload also lists the calls anew, while a changed range of vertices leaves them as
 * they are. Draw then goes through the calls in order, with the look and textures of the pieces
 * that each call names.
 */
#include "engine/picture/InterfaceBatch.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>

#include "engine/picture/Drawing.h"
#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"

namespace engine {

namespace {

constexpr ValueName kPicture("_MainTex"), kGlyphs("_Glyphs");

// One picture serves both when they are the same or one needs none.
bool CanShare(const Ptr<Texture>& a, const Ptr<Texture>& b) { return !a || !b || a == b; }

}  // namespace

// Packs two values into one float: the whole part is the edge in steps of 1 / 255 plus 1, the
// fraction is the softness. An edge of 0.5 with softness 0.5 gives 129.4995. The 1 keeps letters
// apart from 0 for images and -1 for plain shapes, and 0.999 keeps full softness from counting as
// the next edge.
float InterfaceVertex::Letter(float edge, float softness) {
  return 1 + std::round(Clamp01(edge) * 255) + Clamp01(softness) * 0.999f;
}

// Keeps a single range that spans all changes: after 0 to 4 and 36 to 40, the vertices 0 to 40 are
// sent. An empty range ends early, as it would otherwise widen the span.
void InterfaceBatch::VerticesChanged(size_t first, size_t count) {
  if (count == 0) return;
  const bool clean = _dirtyFirst == _dirtyEnd;
  _dirtyFirst = clean ? first : std::min(_dirtyFirst, first);
  _dirtyEnd = clean ? first + count : std::max(_dirtyEnd, first + count);
}

// Joins a piece only with the call right before it, so the order of drawing stays. Calls hold
// numbers of pieces, not pointers, which a growing vector would make invalid.
void InterfaceBatch::ListCalls() {
  _calls.clear();
  size_t first = 0;
  for (size_t i = 0; i < pieces.size(); ++i) {
    const Piece& piece = pieces[i];
    if (piece.indexCount == 0) continue;
    Call* last = _calls.empty() ? nullptr : &_calls.back();
    const auto joins = [&] {
      const Piece& look = pieces[last->look];
      return look.material == piece.material && look.clip == piece.clip &&
             CanShare(pieces[last->picture].picture, piece.picture) &&
             CanShare(pieces[last->glyphs].glyphs, piece.glyphs);
    };
    if (last != nullptr && joins()) {
      last->count += piece.indexCount;
      // A call may begin without a picture and get it from a later piece. Plain, picture and
      // letter pieces in a row become one call with look 0, picture 1 and glyphs 2.
      if (piece.picture) last->picture = i;
      if (piece.glyphs) last->glyphs = i;
    } else {
      _calls.push_back({first, piece.indexCount, i, i, i});
    }
    first += piece.indexCount;
  }
}

void InterfaceBatch::Upload(Graphics& graphics) {
  // The layout is described when Bind returns true. GL_TRUE makes the colour bytes arrive as 0 to
  // 1 and means nothing for floats.
  if (_array.Bind(graphics)) {
    const auto attribute = [](GLuint index, GLint size, GLenum type, size_t offset) {
      glVertexAttribPointer(index, size, type, GL_TRUE, sizeof(InterfaceVertex), reinterpret_cast<const void*>(offset));
      glEnableVertexAttribArray(index);
    };
    attribute(0, 3, GL_FLOAT, offsetof(InterfaceVertex, position));
    attribute(1, 4, GL_UNSIGNED_BYTE, offsetof(InterfaceVertex, color));
    attribute(2, 4, GL_FLOAT, offsetof(InterfaceVertex, uv0));
    attribute(3, 4, GL_FLOAT, offsetof(InterfaceVertex, uv1));
    attribute(4, 4, GL_FLOAT, offsetof(InterfaceVertex, uv2));
  }
  if (_changed) {
    ListCalls();
    // Sends everything, which covers a noted range of vertices as well; that is why the range is
    // looked at only in the other branch.
    _array.Fill(vertices.data(), vertices.size() * sizeof(InterfaceVertex), indices.data(),
                indices.size() * sizeof(uint32_t), true);
  } else if (_dirtyEnd = std::min(_dirtyEnd, vertices.size()); _dirtyFirst < _dirtyEnd) {
    _array.Replace(&vertices[_dirtyFirst], _dirtyFirst * sizeof(InterfaceVertex),
                   (_dirtyEnd - _dirtyFirst) * sizeof(InterfaceVertex));
  }
  _changed = false;
  _dirtyFirst = _dirtyEnd = 0;
}

// A scissor is upright, so a turned clip gets the box around its four corners. With a target of 16
// pixels and coordinates from 0 to 16, a clip from 4 to 8 lands at -0.5 to 0, which is pixels 4 to
// 8.
void InterfaceBatch::SetClip(Graphics& graphics, const Piece& piece, const Matrix4& matrix) const {
  if (!piece.clip) return graphics.ClearScissor();
  const auto width = static_cast<float>(graphics.TargetWidth()), height = static_cast<float>(graphics.TargetHeight());
  // Starts the wrong way round, so that the first corner replaces both.
  Vector2 min{width, height}, max{0, 0};
  const Vector2 low = piece.clip->Min(), high = piece.clip->Max();
  for (const Vector3 corner : {Vector3(low), Vector3(high), Vector3(low.x, high.y), Vector3(high.x, low.y)}) {
    const Vector3 at = matrix.Point(corner);
    const Vector2 pixel{(at.x + 1) / 2 * width, (at.y + 1) / 2 * height};
    min = {std::min(min.x, pixel.x), std::min(min.y, pixel.y)};
    max = {std::max(max.x, pixel.x), std::max(max.y, pixel.y)};
  }
  const auto whole = [](float value, float most) {
    return static_cast<int>(std::lround(std::clamp(value, 0.0f, most)));
  };
  const int x = whole(min.x, width), y = whole(min.y, height);
  // Sizes come from rounded edges, so clips that touch leave neither gap nor overlap. A clip
  // beside the target is clamped to a size of 0, and nothing is drawn.
  graphics.SetScissor(x, y, std::max(0, whole(max.x, width) - x), std::max(0, whole(max.y, height) - y));
}

void InterfaceBatch::Draw(Graphics& graphics, const Matrix4& matrix, bool depthTest) {
  // Changes stay noted here and are sent once there are indices.
  if (indices.empty()) return;
  if (_changed || _dirtyFirst != _dirtyEnd) Upload(graphics);
  ShaderGlobals& globals = ShaderGlobals::Current();
  globals.SetMatrix("_Canvas", matrix);
  for (const Call& call : _calls) {
    const Piece& look = pieces[call.look];
    const Material& material = look.material ? *look.material : *StandardMaterials::Current().interface;
    globals.SetTexture(kPicture, pieces[call.picture].picture);
    globals.SetTexture(kGlyphs, pieces[call.glyphs].glyphs);
    if (!material.GetShader()->Use(graphics, 0, material)) continue;
    RenderState state = material.GetShader()->Passes()[0].state;
    // Replaces the test of the shader's pass, so things nearer in the world hide the interface.
    if (depthTest) state.depth = DepthTest::LessOrEqual;
    graphics.SetState(state);
    SetClip(graphics, look, matrix);
    SetNumbers(material);
    _array.Bind(graphics);
    // With an index buffer bound, the pointer is an offset in bytes: index 24 begins at byte 96.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(call.count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(call.first * sizeof(uint32_t)));
    ++graphics.Counters().draws;
    graphics.Counters().triangles += static_cast<int>(call.count / 3);
  }
  // The last call's clip must not cut what is drawn next into this target.
  graphics.ClearScissor();
  globals.SetTexture(kPicture, nullptr);
  globals.SetTexture(kGlyphs, nullptr);
}

}  // namespace engine
