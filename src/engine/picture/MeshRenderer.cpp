/*
 * Holds a mesh and a material, is known to the current Rendering while enabled, and gives its
 * world matrix rows and bounds through CurrentPose, which calculates them again only after the
 * transform or the mesh has changed.
 */
#include "engine/picture/MeshRenderer.h"

#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void MeshRenderer::Describe(TypeBuilder& type) {
  type.Class<MeshRenderer>()
      .Base<Component>()
      .Field("mesh", &MeshRenderer::_mesh)
      .Field("material", &MeshRenderer::_material)
      .Field("castsShadow", &MeshRenderer::_castsShadow);
}

void MeshRenderer::SetMesh(Ptr<Mesh> mesh) { _mesh = std::move(mesh); }

void MeshRenderer::SetMaterial(Ptr<Material> material) {
  _material = std::move(material);
  // Forgets the earlier original, so the next OwnMaterial copies the new material.
  _given = nullptr;
}

Material& MeshRenderer::OwnMaterial() {
  if (!_material) throw InvalidOperationError("A renderer without a material: " + Name());
  // The first call puts a copy in place and keeps the original in `_given`; later calls find that
  // and return the same copy.
  if (!_given) _given = std::exchange(_material, _material->Copy());
  return *_material;
}

const MeshRenderer::Pose& MeshRenderer::CurrentPose() const {
  const engine::Transform& transform = Transform();
  const uint32_t revision = transform.Revision();
  const uint32_t meshRevision = _mesh ? _mesh->Revision() : 0;
  if (_pose.revision == revision && _pose.mesh == _mesh.Get() && _pose.meshRevision == meshRevision) return _pose;
  const Matrix4& world = transform.LocalToWorld();
  const Bounds local = _mesh ? _mesh->LocalBounds() : Bounds{};
  for (int row = 0; row < 3; ++row) {
    _pose.rows[row] = {world.m[0][row], world.m[1][row], world.m[2][row], world.m[3][row]};
  }
  // Absolute values give the box around the turned box: after a quarter turn about z, half sizes
  // (1, 2, 3) become (2, 1, 3).
  const auto reach = [&](int row) {
    const Vector4& r = _pose.rows[row];
    return std::abs(r.x) * local.extents.x + std::abs(r.y) * local.extents.y + std::abs(r.z) * local.extents.z;
  };
  _pose.bounds = {world.Point(local.center), {reach(0), reach(1), reach(2)}};
  _pose.revision = revision;
  _pose.mesh = _mesh.Get();
  _pose.meshRevision = meshRevision;
  return _pose;
}

Bounds MeshRenderer::WorldBounds() const { return CurrentPose().bounds; }

void MeshRenderer::OnEnable() { Rendering::Current().Add(*this); }
void MeshRenderer::OnDisable() { Rendering::Current().Remove(*this); }

}  // namespace engine
