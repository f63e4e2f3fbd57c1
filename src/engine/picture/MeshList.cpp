/*
 * Gathers meshes to draw, sorts them so that alike ones can stand together, and draws each run in
 * one instanced call. The order is Clear, Add, Prepare, Draw: Prepare lays `_data` out in the
 * order of `_items`, and Draw walks both side by side. Items hold plain pointers, so meshes,
 * materials and renderers have to stay until they are used. Sight tells what is seen, by layer,
 * level of detail and six planes.
 */
#include "engine/picture/MeshList.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/picture/Camera.h"
#include "engine/picture/LodGroup.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Texture.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

uint64_t Mix(uint64_t key, const void* with) { return (key ^ reinterpret_cast<uintptr_t>(with)) * 0x9E3779B97F4A7C15u; }

}  // namespace

MeshList::~MeshList() {
  if (_graphics && _buffer != 0) glDeleteBuffers(1, &_buffer);
}

void MeshList::Clear() {
  _items.clear();
  _blocks.clear();
}

uint64_t MeshList::KeyOf(const Mesh& mesh, const Material& material) {
  uint64_t key = Mix(Mix(0, &mesh), material.GetShader().Get());
  for (const Ptr<Texture>& texture : material.Textures()) key = Mix(key, texture.Get());
  // Materials with a lower order come first.
  const auto order = static_cast<uint64_t>(std::clamp(material.Order(), -32768, 32767) + 32768);
  // The order takes the top 16 bits, 0 becoming 32768 and -1 becoming 32767, so it outweighs the
  // hash in the lower 48.
  return order << 48 | key >> 16;
}

void MeshList::Add(const MeshRenderer& renderer, const Material& material, Vector3 eye) {
  Mesh& mesh = *renderer.GetMesh();
  const MeshRenderer::Pose& pose = renderer.CurrentPose();
  _items.push_back(
      {KeyOf(mesh, material), (pose.bounds.center - eye).SquaredLength(), 1, pose.rows, 0, &material, &mesh});
}

Vector4* MeshList::Add(Mesh& mesh, const Material& material, size_t count, Vector3 middle, Vector3 eye) {
  const size_t block = _blocks.size();
  _items.push_back({KeyOf(mesh, material), (middle - eye).SquaredLength(), static_cast<uint32_t>(count), nullptr, block,
                    &material, &mesh});
  // May move the memory, so items keep an index, and the returned pointer holds only until the
  // next such Add.
  _blocks.resize(block + count * (3 + material.Numbers().size()));
  return _blocks.data() + block;
}

void MeshList::Prepare(bool translucent) {
  std::sort(_items.begin(), _items.end(), [translucent](const Item& a, const Item& b) {
    // Opaque ones follow the key and then go near to far; translucent ones leave the hash out,
    // since blending needs far before near within an order.
    if (!translucent) return a.key != b.key ? a.key < b.key : a.distance < b.distance;
    const uint64_t orderA = a.key >> 48, orderB = b.key >> 48;
    return orderA != orderB ? orderA < orderB : a.distance > b.distance;
  });
  _data.clear();
  for (const Item& item : _items) {
    const auto& numbers = item.material->Numbers();
    if (item.rows != nullptr) {
      _data.insert(_data.end(), item.rows, item.rows + 3);
      _data.insert(_data.end(), numbers.begin(), numbers.end());
    } else {
      const Vector4* block = _blocks.data() + item.block;
      _data.insert(_data.end(), block, block + item.count * (3 + numbers.size()));
    }
  }
}

bool MeshList::CanShare(const Item& a, const Item& b) {
  // Compares the real things, as different ones can have the same hash. Numbers may differ, since
  // each instance brings its own.
  return a.mesh == b.mesh && a.material->GetShader() == b.material->GetShader() &&
         a.material->Textures() == b.material->Textures();
}

void MeshList::Draw(Graphics& graphics) {
  if (_items.empty()) return;
  if (_buffer == 0) {
    _graphics = &graphics;
    glGenBuffers(1, &_buffer);
  }
  glBindBuffer(GL_ARRAY_BUFFER, _buffer);
  const size_t bytes = _data.size() * sizeof(Vector4);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes), _data.data(), GL_STREAM_DRAW);
  graphics.Counters().uploadedBytes += bytes;

  size_t offset = 0;
  for (size_t first = 0; first < _items.size();) {
    const Item& item = _items[first];
    size_t end = first + 1, count = item.count;
    for (; end < _items.size() && CanShare(item, _items[end]); ++end) count += _items[end].count;
    const size_t numbers = item.material->Numbers().size();
    Shader& shader = *item.material->GetShader();
    if (shader.Use(graphics, 0, *item.material)) {
      graphics.SetState(shader.Passes()[0].state);
      item.mesh->Draw(graphics, {_buffer, offset, numbers, static_cast<int>(count)});
    }
    // Moves on even when the shader can't be used, or later runs would read the wrong instances.
    // Ten objects with 2 numbers take 800 bytes.
    offset += count * (3 + numbers) * sizeof(Vector4);
    first = end;
  }
}

Sight::Sight(const Camera& camera) : Sight(camera, camera.ViewProjection()) {}

Sight::Sight(const Camera& camera, const Matrix4& viewProjection)
    : _camera(camera), _eye(camera.Transform().Position()) {
  const auto row = [&](int i) {
    return Vector4{viewProjection.m[0][i], viewProjection.m[1][i], viewProjection.m[2][i], viewProjection.m[3][i]};
  };
  for (int i = 0; i < 3; ++i) {
    // A point is inside where -w <= x <= w in clip space, and likewise for y and z; each side is
    // one plane. Lengths aren't evened out, as only the sign counts.
    _planes[i * 2] = row(3) + row(i);
    _planes[i * 2 + 1] = row(3) - row(i);
  }
}

bool Sight::Sees(const MeshRenderer& renderer, int layers) {
  if ((static_cast<uint32_t>(layers) >> renderer.Owner().Layer() & 1) == 0) return false;
  if (renderer._lod != nullptr) {
    if (renderer._lod != _group) {
      // The camera decides, whatever matrix the planes came from, so a shadow map gets the same
      // level as the picture. The answer is kept for renderers of the same group that follow.
      _group = renderer._lod;
      _level = _group->LevelFor(_camera);
    }
    if (renderer._lodLevel != _level) return false;
  }
  return Sees(renderer.CurrentPose().bounds);
}

bool Sight::Sees(const Bounds& bounds) const {
  return std::all_of(std::begin(_planes), std::end(_planes), [&](const Vector4& plane) {
    const float middle = plane.x * bounds.center.x + plane.y * bounds.center.y + plane.z * bounds.center.z + plane.w;
    const float reach = std::abs(plane.x) * bounds.extents.x + std::abs(plane.y) * bounds.extents.y +
                        std::abs(plane.z) * bounds.extents.z;
    // Only a box wholly outside one plane is refused: for x + 5 >= 0 and a half size of 2, a
    // middle at -6 gives 1 and stays, one at -8 gives -1.
    return middle + reach >= 0;
  });
}

}  // namespace engine
