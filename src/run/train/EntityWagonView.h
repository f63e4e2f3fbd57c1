#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;
class MeshRenderer;
}  // namespace engine

namespace vantor {

class EntityService;
class EntityView;
class GameConfigService;
class UpgradeService;
struct WeaponConfigDTO;

// Shows the level of a wagon by its mesh and by the weapon on its roof, which fights as part of the player's train.
class EntityWagonView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Answers whether it has got another level since the last time.
  bool UpdateMesh();
  // In place of the wagon's own ones; none gives those back.
  void SetCustomWeapon(const WeaponConfigDTO* weapon);

  // Its entities belong to the player's train, once there is one.
  void JoinTrain();

  void OnStart() override;

 private:
  int Level() const;
  std::string GetWeaponIdAtLevel(int level) const;
  engine::Task<> SetWeaponId(std::string weaponId);

  std::string _upgradeId;                               // of the wagon in the configuration
  std::vector<engine::Ptr<engine::Mesh>> _wagonMeshes;  // for each level; without any it keeps its weapon
  engine::Ref<engine::MeshRenderer> _wagonMeshFilter;
  engine::Ref<engine::Transform> _weaponHolder;
  engine::Ref<EntityView> _wagonTarget;

  const WeaponConfigDTO* _customWeapon = nullptr;
  int _shownLevel = 0;
  std::string _currentWeaponId;  // also while it loads
  int _weaponChanges = 0;
  CachedService<UpgradeService> _upgradeService;
  CachedService<GameConfigService> _gameConfigService;
  CachedService<EntityService> _entityService;
};

}  // namespace vantor
