#pragma once

#include "engine/base/Subscription.h"
#include "engine/scene/SceneObject.h"
#include "world/scenery/ZelkorImpostorSO.h"

namespace engine {
class Camera;
class Mesh;
class MeshRenderer;
}  // namespace engine

namespace vantor {

// Stands in for an object that is far away: a card that turns to each camera and shows pictures of the object from
// there.
class ZelkorImpostor : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  static void RegisterShader();

  const engine::Ptr<ZelkorImpostorSO>& ImpostorAsset() const noexcept { return _impostorAsset; }
  const engine::Ptr<ZelkorImpostorSettingsSO>& Settings() const noexcept { return _settings; }

  void OnEnable() override;
  void OnDisable() override { _listening.Dispose(); }

 private:
  void TryCreateComponents();
  void OnBeginCameraRendering(engine::Camera& camera);
  void AddSprite(engine::Quaternion rotation, const SpriteInfo& layer, int spriteIndex);
  void UpdateMesh();

  engine::Ptr<ZelkorImpostorSO> _impostorAsset;
  engine::Ptr<ZelkorImpostorSettingsSO> _settings;
  engine::Ref<engine::MeshRenderer> _meshRenderer;
  engine::Ptr<engine::Mesh> _mesh;
  engine::Subscription _listening;
  std::vector<engine::Vector3> _vertices;
  std::vector<int> _triangles;
  std::vector<engine::Vector2> _uvs;
  std::vector<engine::Color> _colors;
};

}  // namespace vantor
