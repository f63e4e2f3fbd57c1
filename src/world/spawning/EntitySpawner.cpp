/*
 * Turns a request, or a weighted pick of the spawner's own, into new entities. Both ways end in
 * SpawnEntity, which settles place and rotation at once and hands them to the Spawn task. That
 * task waits for the object, then resets it or applies the data of the request. The points of the
 * area are computed once, and requests and own spawns walk through them with one shared index.
 * OnInitialize begins to listen for requests, and OnReset ends it.
 */
#include "world/spawning/EntitySpawner.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "core/log/ZelLog.h"
#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/SceneStay.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityView.h"

namespace vantor {

using engine::Ptr;
using engine::Quaternion;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

void EntitySpawner::Describe(engine::TypeBuilder& type) {
  type.Class<EntitySpawner>()
      .Base<EntityComponent>()
      .Field("_spawnRadius", &EntitySpawner::_spawnRadius)
      .Field("_spawnOnNavMesh", &EntitySpawner::_spawnOnNavMesh)
      .Field("_lookAtTarget", &EntitySpawner::_lookAtTarget)
      .Field("_spawnableEntities", &EntitySpawner::_spawnableEntities)
      .Field("_useCustomParent", &EntitySpawner::_useCustomParent)
      .Field("_customParentTargetBehaviour", &EntitySpawner::_customParentTargetBehaviour)
      .Field("_takeCountFromSpawnableEntities", &EntitySpawner::_takeCountFromSpawnableEntities)
      .Field("_customSpawnPointsCount", &EntitySpawner::_customSpawnPointsCount)
      .Field("_areaType", &EntitySpawner::_areaType)
      .Field("_circleArea", &EntitySpawner::_circleArea)
      .Field("_rectArea", &EntitySpawner::_rectArea)
      .Field("_anchorsArea", &EntitySpawner::_anchorsArea);
}

void EntitySpawner::OnInitialize() {
  // The walk begins at the first point again, while points that were computed before are kept.
  _nextLocalSpawnPositionIndex = 0;
  Controller().AddListener(this, &EntitySpawner::OnSpawnEntities);
}

void EntitySpawner::OnReset(bool) { Controller().RemoveListener(this, &EntitySpawner::OnSpawnEntities); }

const IEntitySpawnerArea& EntitySpawner::Area() const {
  switch (_areaType) {
    case EntitySpawnerAreaType::Circle:
      return _circleArea;
    case EntitySpawnerAreaType::Rect:
      return _rectArea;
    default:
      return _anchorsArea;
  }
}

// --- what to spawn ---

void EntitySpawner::SpawnEntities() {
  // One pick serves the whole batch here, and its entry tells the amount. A request without a
  // template picks anew for each entity instead.
  const SpawnableEntity* entry = PickSpawnable(_spawnableEntities);
  if (entry == nullptr) return;
  SpawnEntities(
      SpawningData().EntityParent(GetEntitiesParent()).EntityReference(entry->GetPrefab()).Amount(entry->Amount));
}

void EntitySpawner::SpawnEntities(SpawningData data) {
  if (!data.entityParent) data.EntityParent(GetEntitiesParent());
  // This has to be asked before the loop, because the loop puts a template into the data itself.
  // Asked inside, the first pick would stay for the rest.
  const bool hasTemplate = !data.entityReference.IsEmpty() || !data.entityId.empty();
  for (int i = 0; i < data.amount; ++i) {
    if (!hasTemplate) {
      const SpawnableEntity* entry = PickSpawnable(_spawnableEntities);
      if (entry == nullptr) continue;
      data.EntityReference(entry->GetPrefab());
    }
    SpawnEntity(data);
  }
  engine::LogInfo(
      engine::Format("Spawner '{0}' spawned {1} entities of type '{2}'", Name(), data.amount, data.entityId));
}

// There is a parent in every case: the first target found, or else the spawner's own controller.
EntityController& EntitySpawner::GetEntitiesParent() const {
  if (!_useCustomParent) return Controller();
  const auto parents = _customParentTargetBehaviour.TryGettingTarget(*this);
  if (!parents.empty()) return *parents.front();
  ZEL_LOG(WARNING,
          "Custom parent target behaviour did not return any entities. Using spawner's EntityController as parent.",
          this);
  return Controller();
}

// --- where ---

int EntitySpawner::CalculateSpawnPointsCount() const {
  if (!_takeCountFromSpawnableEntities) return _customSpawnPointsCount;
  int count = 0;
  // Entries without a weight aren't picked, so they need no points. An amount of 3 with weight 1
  // and one of 2 with weight 0 make 3 points.
  for (const SpawnableEntity& entry : _spawnableEntities) count += entry.Weight > 0 ? entry.Amount : 0;
  return count;
}

Vector3 EntitySpawner::GetSpawnPosition() {
  if (!_localSpawnPositions) {
    // The points are kept in the spawner's own space, so they follow it when it moves later.
    _localSpawnPositions = Area().GetLocalSpawnPositions(CalculateSpawnPointsCount(), Transform());
  }
  Vector3 local;
  // An area without points would make the modulo below divide by 0.
  if (!_localSpawnPositions->empty()) {
    local = (*_localSpawnPositions)[_nextLocalSpawnPositionIndex];
    // After the last point the first comes again: with 3 points the fourth entity stands where the
    // first did.
    _nextLocalSpawnPositionIndex = (_nextLocalSpawnPositionIndex + 1) % _localSpawnPositions->size();
  }
  // The scatter is added in world space, so the rotation and scale of the spawner don't change it.
  const Vector3 position =
      Transform().TransformPoint(local) + FromXZ(engine::SharedRandom().InsideUnitCircle() * _spawnRadius);
  if (!_spawnOnNavMesh) return position;
  constexpr engine::NavigationFilter kWalkers{.agentType = 0};  // flyers have ground where walkers have none
  // Without ground nearby the entity keeps its x and z and stands at height 0.
  return engine::NearestGround(position, 100, kWalkers).value_or(WithY(position, 0));
}

// --- one entity ---

namespace {

// It is held by the current App, so its spawners share one switch.
struct DebugSwitch {
  bool isOff = false;
};

}  // namespace

bool EntitySpawner::DebugSpawnersDisabled() { return engine::App::Current().Static<DebugSwitch>().isOff; }
void EntitySpawner::SetDebugSpawnersDisabled(bool disabled) {
  engine::App::Current().Static<DebugSwitch>().isOff = disabled;
}

namespace {

void ApplyInitialData(const Ref<SceneObject>& object, const SpawningData& data) {
  const auto view = object->Get<EntityView>();
  // An object without a view, or one that is already disabled, is left as it is.
  if (!data.HasInitialData() || !view || !view->Controller().Enabled()) return;
  const VersionedEntityController entity(view->Controller());
  if (data.entityParent) view->SetParent(data.entityParent.Get());
  // Whoever hears of a parameter may end the new life.
  const auto lives = [&] { return entity && entity->Enabled(); };
  if (data.customParameters) {
    for (const EntityParameterBaseValue& parameter : *data.customParameters) {
      if (lives()) entity->AddParameter(parameter.Resolved(), parameter.Value);
    }
  }
  if (!lives()) return;
  if (!data.customConfigId.empty()) entity->Model().SetCustomConfigId(data.customConfigId);
  if (data.additionalonalEntityTags) entity->Tags().Add(*data.additionalonalEntityTags);
  if (data.effect) entity->Model().Effects().AddEffect(data.effect);
}

// The arguments are taken by value because the task goes on after its caller has returned, and
// references could dangle after a wait.
engine::Task<> Spawn(Ref<SceneObject> spawner, SpawningData data, Vector3 position, Quaternion rotation) {
  Ref<SceneObject> object;
  // The reference goes before the id when a request has both.
  if (!data.entityReference.IsEmpty()) {
    object = co_await data.entityReference.TryGet(position, rotation);
  } else if (!data.entityId.empty()) {
    // The spawner keeps the template for the next time.
    const engine::SceneStay stay;
    // The stay above is made before this wait, so that it can tell afterwards whether the scene
    // has ended meanwhile.
    const auto prefab = co_await AddressableAssetsUtility::LoadAssetAsync<engine::Template>(data.entityId, spawner);
    if (prefab && !stay.IsOver()) object = SceneObject::Instantiate(prefab->Root(), position, rotation);
  }
  if (!object) co_return;
  const auto view = object->Get<EntityView>();
  const bool isUnwanted =
      EntitySpawner::DebugSpawnersDisabled() && view && view->Controller().Model().Group() == EEntityGroup::ENEMY;
  // The object exists by now, so an unwanted one is ended by a reset.
  if (view && (data.IsOutdated() || isUnwanted)) {
    view->Controller().EventDispatcher()->Raise<DoResetEntityEvent>();
  } else {
    ApplyInitialData(object, data);
  }
}

}  // namespace

void EntitySpawner::SpawnEntity(SpawningData data) {
  // The place is taken before the load, so the order of the points follows the requests and not
  // the time at which their loads end.
  const Vector3 position = GetSpawnPosition();
  Quaternion rotation = Transform().Rotation();
  const auto targets = _lookAtTarget.TryGettingTargetWithScores(*this);
  // The direction runs from the new place, not from the spawner, so scattered entities turn to the
  // same target from where they stand.
  if (!targets.empty()) rotation = Quaternion::Look(targets.front().entity->TargetPosition() - position);
  // Nobody waits for the task, so the entity may come after this method has returned.
  Spawn(&Owner(), std::move(data), position, rotation).Forget();
}

}  // namespace vantor
