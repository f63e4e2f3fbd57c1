#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/VertexArray.h"

namespace engine {

class Material;

// A corner of a triangle of the interface. With no effects uv0.z, uv1 and uv2 are 0.
struct InterfaceVertex {
  // uv0.w of shapes without a picture.
  static constexpr float kPlain = -1;
  // uv0.w of a letter: the level of the distance field at which its edge lies (0.5 for the letter as it is, less for a
  // wider one), and how soft the edge is; both in [0, 1].
  static float Letter(float edge, float softness = 0);

  Vector3 position;
  uint32_t color = 0xffffffff;  // four bytes, see PackColor
  Vector4 uv0;                  // place in the picture; z: amount of grey; w: 0 for an image, see above
  Vector4 uv1;                  // a tint, as much as its w says
  Vector4 uv2;                  // a dodge, which brightens as much as its w says
};

// Triangles of the interface in the order in which they are drawn, such as those of one canvas. Whoever fills it says
// what has changed; the rest stays on the graphics card. Pieces that follow each other and can be drawn together are.
class InterfaceBatch : public Shared {
 public:
  // Triangles with the same look.
  struct Piece {
    size_t indexCount = 0;     // the next ones in `indices`
    Ptr<Texture> picture;      // for images
    Ptr<Texture> glyphs;       // for letters
    Ptr<Material> material;    // none for the usual one; its shader takes input of the interface
    std::optional<Rect> clip;  // in the batch's coordinates; nothing outside of it is drawn
  };

  std::vector<InterfaceVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Piece> pieces;

  // After anything but the contents of some vertices changed.
  void Changed() { _changed = true; }
  // After the contents of some vertices changed, and nothing else.
  void VerticesChanged(size_t first, size_t count);

  // For drawing: into the present target; the matrix takes the batch's coordinates to those of the target, which go
  // from -1 to 1. With a depth test it stands in the world.
  void Draw(Graphics& graphics, const Matrix4& matrix, bool depthTest = false);

 private:
  struct Call {
    size_t first, count;           // indices
    size_t look, picture, glyphs;  // the pieces that material, clip and textures come from
  };
  void Upload(Graphics& graphics);
  void ListCalls();
  void SetClip(Graphics& graphics, const Piece& piece, const Matrix4& matrix) const;

  bool _changed = true;
  size_t _dirtyFirst = 0, _dirtyEnd = 0;
  std::vector<Call> _calls;
  VertexArray _array;
};

}  // namespace engine
