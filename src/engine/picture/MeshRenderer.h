#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/scene/Component.h"

namespace engine {

class LodGroup;

// Shows a mesh where its object is. Renderers that share mesh, shader and textures are drawn together, whatever the
// numbers of their materials are.
class MeshRenderer : public Component {
 public:
  static void Describe(TypeBuilder& type);

  const Ptr<Mesh>& GetMesh() const noexcept { return _mesh; }
  void SetMesh(Ptr<Mesh> mesh);

  // The material that it shows now: its own copy once it has one. None shows nothing.
  const Ptr<Material>& GetMaterial() const noexcept { return _material; }
  // The one that it was given, which others may show too.
  const Ptr<Material>& SharedMaterial() const noexcept { return _given ? _given : _material; }
  // Shows this one from now on.
  void SetMaterial(Ptr<Material> material);
  // For changes to this renderer alone: the first call makes the copy. Throws InvalidOperationError without a material.
  Material& OwnMaterial();

  bool CastsShadow() const noexcept { return _castsShadow; }
  void SetCastsShadow(bool on) { _castsShadow = on; }

  Bounds WorldBounds() const;

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class LodGroup;
  friend class Rendering;
  friend class MeshList;
  friend class Sight;
  // Where it is, as drawing needs it; brought up to date when the transform has changed.
  struct Pose {
    Vector4 rows[3];  // of the world matrix
    Bounds bounds;
    uint32_t revision = ~0u;
    const Mesh* mesh = nullptr;
    uint32_t meshRevision = 0;
  };
  const Pose& CurrentPose() const;

  Ptr<Mesh> _mesh;
  Ptr<Material> _material, _given;  // the second once the first is its own
  bool _castsShadow = true;
  mutable Pose _pose;
  size_t _place = 0;               // among all enabled ones
  const LodGroup* _lod = nullptr;  // that decides whether it is seen
  int _lodLevel = 0;
};

}  // namespace engine
