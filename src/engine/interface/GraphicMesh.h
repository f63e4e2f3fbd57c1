#pragma once

#include <span>
#include <vector>

#include "engine/picture/InterfaceBatch.h"

namespace engine {

class Texture;

// The triangles of one graphic, in the coordinates of its rectangle, whose pivot is the origin.
struct GraphicMesh {
  // Triangles with the same textures: from this index to that of the next part.
  struct Part {
    size_t firstIndex = 0;
    Ptr<Texture> picture;  // for images
    Ptr<Texture> glyphs;   // for letters
  };

  std::vector<InterfaceVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Part> parts;

  void Clear();
  // Says what the triangles that are added next show.
  void Use(Ptr<Texture> picture, Ptr<Texture> glyphs = {}) {
    parts.push_back({indices.size(), std::move(picture), std::move(glyphs)});
  }
  void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
  // A rectangle that shows a part of the picture, or a plain one.
  void AddRect(const Rect& place, Color color, const Rect& uv);
  void AddRect(const Rect& place, Color color);

  // Draws all that is there also before, once for each offset, in another colour that keeps the alpha of each corner.
  void AddBehind(std::span<const Vector2> offsets, Color color);
  // Parts the triangles along a line: the points where Dot(point, normal) is `distance`.
  void Split(Vector2 normal, float distance);
  // Drops what lies beyond such a line, where the normal points to.
  void Cut(Vector2 normal, float distance);

 private:
  template <class F>
  void Rebuild(F&& function);
};

// A component that changes how the graphic of its object is drawn. It is called when the triangles are made anew, in
// the order of the components and only while it is active; when its own values change it calls Graphic::MarkChanged.
class IMeshEffect {
 public:
  virtual ~IMeshEffect() = default;
  virtual void ModifyMesh(GraphicMesh& mesh) = 0;
};

}  // namespace engine
