/*
 * Stages an endless fight around one train. OnStart launches Fight, which brings up services,
 * pools, levels, rails and ground in that order before it switches the fight on. It then loops: a
 * group is sent when there is room, a pause follows, and the scene is loaded again once the train
 * is gone. UseAbilities runs beside that loop as a second routine.
 */
#include "app/arena/Arena.h"

#include <cmath>

#include "assets/pools/ObjectPoolingManager.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "core/values/ListExtension.h"
#include "engine/base/Random.h"
#include "engine/base/Waits.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/splines/SplineContainer.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "framework/startup/ServicesInitializer.h"
#include "loadout/upgrades/UpgradeService.h"
#include "railway/RailwaysData.h"
#include "world/gameplay/GameplayService.h"
#include "world/spawning/SpawningData.h"

namespace vantor {

void Arena::Describe(engine::TypeBuilder& type) {
  type.Class<Arena>()
      .Base<Component>()
      .Field("track", &Arena::track)
      .Option("Required")
      .Field("rounds", &Arena::rounds)
      .Field("ground", &Arena::ground)
      .Option("Required")
      .Field("managers", &Arena::managers)
      .Option("Required")
      .Field("fight", &Arena::fight)
      .Option("Required")
      .Field("train", &Arena::train)
      .Option("Required")
      .Field("loadout", &Arena::loadout)
      .Field("level", &Arena::level)
      .Field("burrs", &Arena::burrs)
      .Field("companions", &Arena::companions)
      .Field("abilityPause", &Arena::abilityPause)
      .Field("groupSize", &Arena::groupSize)
      .Field("limit", &Arena::limit)
      .Field("distance", &Arena::distance)
      .Field("indestructible", &Arena::indestructible)
      .Field("pause", &Arena::pause);
}

void Arena::OnStart() { StartRoutine(&Arena::Fight).Forget(); }

engine::Task<> Arena::Fight() {
  co_await ServicesInitializer::Instance()->InitializeServices();
  managers->SetActive(true);
  // Awaited before the first group, because SendGroup spawns from pooled references.
  co_await ObjectPoolingManager::Find()->InitializePools();
  const auto upgrades = GetService<UpgradeService>();
  for (const std::string& id : loadout) upgrades->AddEntityLevel(id, level, EUpgradeType::RoguelikeIngame);
  Publish();
  co_await ground->Build(2);
  fight->SetActive(true);
  // The flag is tested inside the loop, so with companions off the first pass leaves it and
  // nothing is spawned. With it on, each configured spawnable is spawned once at its own tag.
  for (const SpawnableConfigDTO& companion : GetService<GameConfigService>()->GameConfig().combat.spawnables) {
    if (!companions) break;
    GetService<GameplayService>()->SpawnEntity(
        SpawningData().Tag(companion.gameplaySpawnerTag).EntityId(companion.entityId));
  }
  // UseAbilities has no end of its own and waits only by this pause, so it isn't started for 0 or
  // less.
  if (abilityPause > 0) StartRoutine(&Arena::UseAbilities).Forget();
  const auto entities = GetService<EntityService>();
  if (indestructible) train->Controller().SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  while (train) {
    // The limit is checked once per group, not per Burr: with 31 enemies alive and the default
    // values a whole group of 7 still comes, which makes 38.
    if (static_cast<int>(entities->GetControllers(EEntityGroup::ENEMY).Count()) < limit) SendGroup();
    co_await engine::Seconds(pause);
  }
  // Loads the arena's own scene by name. The train is looked at once per pause, so this can come
  // up to 2.5 seconds after the loss by default.
  engine::SceneWorld::Current().Load(Owner().Scene()->Name());
}

// Goes round the configured abilities in their order and waits before each spawn, the first
// included. With three abilities and a pause of 2, each one comes every 6 seconds.
engine::Task<> Arena::UseAbilities() {
  const auto config = GetService<GameConfigService>();
  const auto gameplay = GetService<GameplayService>();
  while (true) {
    for (const AbilityConfigDTO& ability : config->GameConfig().combat.abilities) {
      co_await engine::Seconds(abilityPause);
      gameplay->SpawnEntity(SpawningData().Tag(ability.spawnerTag).EntityId(ability.entityId.front()));
    }
  }
}

// The track as often as it is passed, since a railway has an end.
void Arena::Publish() const {
  // A copy, so the knots of the scene's own track stay as they are. The first knot is repeated at
  // the end and the ring is opened: four knots become five, and the last piece back to the
  // beginning is kept.
  engine::Spline round = track->Spline();
  round.knots.push_back(round.knots.front());
  round.closed = false;
  RailwaysData railways;
  // Every round is the same spline in the same place, so each one begins where the one before
  // ended.
  for (int i = 0; i < rounds; ++i) railways.Add({track->Transform().LocalToWorld(), round});
  GetService<EventDispatcherService>()->Raise(RailwaysUpdated{railways});
}

// From ahead or from one side, close together.
void Arena::SendGroup() {
  engine::Random& random = engine::SharedRandom();
  const engine::Transform& middle = train->Transform();
  // 0 is straight ahead of the train. Up to 110 degrees to either side leaves the 140 degrees
  // behind it free.
  const float turn = random.Range(-110.f, 110.f);
  const engine::Vector3 way = engine::Quaternion::FromAxis(engine::kUp, turn) * middle.Forward();
  // One place is drawn for the whole group. The loop only scatters its members by up to 4 along
  // each ground axis, which keeps them together.
  const engine::Vector3 place = middle.Position() + way * random.Range(distance.x, distance.y);
  for (int i = 0; i < groupSize; ++i) {
    const engine::Vector3 beside(random.Range(-4.f, 4.f), 0, random.Range(-4.f, 4.f));
    // Where no ground is found within 10 of the scattered spot, the group's middle is used, so the
    // group keeps its full size. The way leads out from the train, so its opposite turns the Burr
    // back towards it.
    RandomElement(burrs).Spawn(engine::NearestGround(place + beside, 10).value_or(place),
                               engine::Quaternion::Look(-way));
  }
}

}  // namespace vantor
