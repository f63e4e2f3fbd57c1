#pragma once

#include <cstddef>

#include "engine/base/Math.h"

namespace engine {

class Camera;
class Material;
class Mesh;
class MeshList;
class SceneObject;
class Sight;

// What one camera is about to draw of the scene.
class View {
 public:
  View(const Camera& camera, const Sight& sight, MeshList& opaque, MeshList& translucent);

  // The camera's place and directions.
  const Vector3 eye, right, up, forward;
  // From a point to the camera; its length means nothing.
  Vector3 ToEye(Vector3 point) const { return _isOrthographic ? -forward : eye - point; }

  bool Sees(const SceneObject& object, const Bounds& bounds) const;
  // Draws a mesh many times. The answer is where the caller writes, at once, for each of them: three rows of the world
  // matrix, then numbers in place of the material's own. Translucent things are sorted by their middle.
  Vector4* Add(Mesh& mesh, const Material& material, size_t count, Vector3 middle);

 private:
  const Sight& _sight;
  MeshList &_opaque, &_translucent;
  const int _layers;
  const bool _isOrthographic;
};

// Something of the scene besides mesh renderers: particles, trails, sprites. They are drawn together with the meshes.
class Visual {
 public:
  virtual void Draw(View& view) const = 0;

 protected:
  Visual() = default;
  Visual(const Visual&) = delete;
  Visual& operator=(const Visual&) = delete;
  ~Visual() = default;
  // From when on and until when cameras ask it.
  void Show();
  void Hide();

 private:
  friend class Rendering;
  size_t _place = 0;  // among all that are shown
};

}  // namespace engine
