/*
 * Picks the mesh and the weapon of a wagon by its upgrade level and puts the weapon's entities
 * under the player's train. Weapons load asynchronously, so a count of changes tells whether a
 * finished load is still wanted. JoinTrain is called from several places, because the wagon, its
 * weapon and the train may appear in different orders.
 */
#include "run/train/EntityWagonView.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

using engine::Ref;
using engine::Transform;

namespace {

// Those below an object that aren't part of another one.
void CollectEntities(const Transform& at, std::vector<Ref<EntityView>>& entities) {
  for (const Transform* child : at.Children()) {
    if (const auto entity = child->Owner().Get<EntityView>()) {
      entities.push_back(entity);
    } else {
      CollectEntities(*child, entities);
    }
  }
}

}  // namespace

void EntityWagonView::Describe(engine::TypeBuilder& type) {
  type.Class<EntityWagonView>()
      .Base<Component>()
      .Field("_upgradeId", &EntityWagonView::_upgradeId)
      .Field("_wagonMeshes", &EntityWagonView::_wagonMeshes)
      .Field("_wagonMeshFilter", &EntityWagonView::_wagonMeshFilter)
      .Field("_weaponHolder", &EntityWagonView::_weaponHolder)
      .Option("Required")
      .Field("_wagonTarget", &EntityWagonView::_wagonTarget);
}

void EntityWagonView::OnStart() {
  UpdateMesh();
  JoinTrain();
}

int EntityWagonView::Level() const { return _upgradeService->GetEntityLevel(_upgradeId).current; }

bool EntityWagonView::UpdateMesh() {
  const int level = Level(), before = std::exchange(_shownLevel, level);
  // The first call has 0 as the level before and so doesn't count as an upgrade: 0 to 3 gives
  // false, 3 to 4 true, 4 to 4 false.
  const bool isBetter = before > 0 && level > before;
  if (_wagonMeshes.empty() || !_wagonMeshFilter) return isBetter;
  _wagonMeshFilter->SetMesh(AtLevel(_wagonMeshes, level));
  SetWeaponId(GetWeaponIdAtLevel(level)).Forget();
  return isBetter;
}

std::string EntityWagonView::GetWeaponIdAtLevel(int level) const {
  const WagonConfigDTO* wagon = _gameConfigService->GameConfig().combat.GetWagonById(_upgradeId);
  const std::vector<std::string>* weapons = nullptr;
  // A custom weapon goes before the configured one. With neither, the id is empty, which
  // SetWeaponId takes as a wish for no weapon.
  if (_customWeapon != nullptr) {
    weapons = &_customWeapon->entityIds;
  } else if (wagon != nullptr) {
    weapons = &wagon->weaponId;
  }
  return weapons != nullptr ? AtLevel(*weapons, level) : "";
}

void EntityWagonView::SetCustomWeapon(const WeaponConfigDTO* weapon) {
  if (std::exchange(_customWeapon, weapon) != weapon) SetWeaponId(GetWeaponIdAtLevel(Level())).Forget();
}

engine::Task<> EntityWagonView::SetWeaponId(std::string weaponId) {
  if (_currentWeaponId == weaponId) co_return;
  _currentWeaponId = weaponId;
  // Numbers the change, so that a load can tell whether a later one has overtaken it. The id alone
  // wouldn't do: after A, B and A again, both loads of A would match it and two weapons would
  // appear, but only the last has the number 3.
  const int change = ++_weaponChanges;
  for (const engine::Transform* weapon : _weaponHolder->Children()) Destroy(Ref(&weapon->Owner()));
  if (weaponId.empty()) co_return;
  const auto weapon = co_await AddressableAssetsUtility::LoadAssetAsync<engine::Template>(weaponId, &Owner());
  // While the weapon loaded, the wagon may have been destroyed or given another one.
  if (IsDying() || change != _weaponChanges) co_return;
  if (!weapon) {
    _currentWeaponId.clear();  // the next change tries again
    co_return;
  }
  weapon->Instantiate(_weaponHolder.Get());
  // The entities of the new weapon exist only now, so the earlier calls couldn't reach them.
  JoinTrain();
}

void EntityWagonView::JoinTrain() {
  EntityController* train = _entityService->TryGettingPlayerEntity();
  // Nothing is lost without a train: EntityPlayer calls this for its wagons when it initializes.
  if (train == nullptr) return;
  std::vector<Ref<EntityView>> entities;
  if (_wagonTarget) entities.push_back(_wagonTarget);
  CollectEntities(*_weaponHolder, entities);
  for (const Ref<EntityView>& entity : entities) {
    // Those already under this train are left alone, which lets the method be called again at no
    // cost to them.
    if (entity && entity->Parent().Get() != train) entity->SetParent(train);
  }
}

}  // namespace vantor
