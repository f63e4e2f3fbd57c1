#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Shared.h"

namespace engine {

class Camera;
class Graphics;
class LodGroup;
class Material;
class Mesh;
class MeshRenderer;
struct RenderState;

// Meshes that are drawn one after the other, put together so that it takes few calls. Its memory is used again in the
// next frame.
class MeshList {
 public:
  ~MeshList();

  void Clear();
  // What of the renderer draws: its own material, or another one.
  void Add(const MeshRenderer& renderer, const Material& material, Vector3 eye);
  // Many at once, see View::Add.
  Vector4* Add(Mesh& mesh, const Material& material, size_t count, Vector3 middle, Vector3 eye);
  // Puts them in order, opaque ones by what they share and translucent ones from the farthest to the nearest, and
  // gathers what the graphics card needs to know of them.
  void Prepare(bool translucent);
  bool IsEmpty() const noexcept { return _items.empty(); }
  void Draw(Graphics& graphics);

 private:
  struct Item {
    uint64_t key;
    float distance;
    uint32_t count;
    const Vector4* rows;  // of a renderer; the others have theirs and their numbers in `_blocks`
    size_t block;
    const Material* material;
    Mesh* mesh;
  };
  static uint64_t KeyOf(const Mesh& mesh, const Material& material);
  static bool CanShare(const Item& a, const Item& b);

  std::vector<Item> _items;
  std::vector<Vector4> _blocks, _data;
  Ref<Graphics> _graphics;
  uint32_t _buffer = 0;
};

// Which renderers a camera sees.
class Sight {
 public:
  // Of the whole camera, or of a shadow map for it.
  explicit Sight(const Camera& camera);
  Sight(const Camera& camera, const Matrix4& viewProjection);
  bool Sees(const MeshRenderer& renderer, int layers);
  bool Sees(const Bounds& bounds) const;
  Vector3 Eye() const noexcept { return _eye; }

 private:
  const Camera& _camera;
  Vector3 _eye;
  Vector4 _planes[6];                // the inner side is positive
  const LodGroup* _group = nullptr;  // asked last, with its answer
  int _level = 0;
};

}  // namespace engine
