/*
 * Collects what one camera draws. A View copies the camera's directions and settings, tests
 * objects against them, and passes meshes on to one of two lists it only refers to, which must
 * outlive it.
 */
#include "engine/picture/Visual.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Material.h"
#include "engine/picture/MeshList.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"

namespace engine {

View::View(const Camera& camera, const Sight& sight, MeshList& opaque, MeshList& translucent)
    : eye(sight.Eye()),
      right(camera.Transform().Right()),
      up(camera.Transform().Up()),
      forward(camera.Transform().Forward()),
      _sight(sight),
      _opaque(opaque),
      _translucent(translucent),
      _layers(camera.CullingMask()),
      _isOrthographic(camera.IsOrthographic()) {}

bool View::Sees(const SceneObject& object, const Bounds& bounds) const {
  // The layer's bit is shifted to the lowest place: layer 5 with mask 32 gives 1. Unsigned, a mask
  // of -1 stays defined as all layers.
  return (static_cast<uint32_t>(_layers) >> object.Layer() & 1) != 0 && _sight.Sees(bounds);
}

Vector4* View::Add(Mesh& mesh, const Material& material, size_t count, Vector3 middle) {
  return (material.IsTranslucent() ? _translucent : _opaque).Add(mesh, material, count, middle, eye);
}

void Visual::Show() { Rendering::Current().Add(*this); }
void Visual::Hide() { Rendering::Current().Remove(*this); }

}  // namespace engine
