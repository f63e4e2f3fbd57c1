/*
 * Checks a run's train from end to end, on content that the fixture writes to a folder of its own
 * and mounts. A test spawns a train, changes the loadout with Add or raises an event for gear, and
 * then lets the held loads through with LoadAll. What came of it is mostly compared as short text:
 * Row for the wagons and their places, Guns for what stands on a roof, and strings gathered by
 * listeners for events. Since loads wait at the gate, a test can change things or end the train
 * halfway through them.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolableAssetReference.h"
#include "engine/collision/Collider.h"
#include "engine/content/Testing.h"
#include "engine/picture/MeshRenderer.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "entities/movement/EntityRailsMovement.h"
#include "loadout/conditions/Testing.h"
#include "run/train/EnergyRequirementHelper.h"
#include "run/train/EntityAbility.h"
#include "run/train/EntityEnergy.h"
#include "run/train/EntityPlayer.h"
#include "run/train/LoadoutSpawnableApplier.h"
#include "run/train/TrainDamageListenerPlugin.h"
#include "run/train/WagonSpawnerView.h"
#include "world/gameplay/GameplayService.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// Lists such as weaponId, entityIds, cooldown and the outer traits go by level, and a level past
// the end gets the last entry: a whistle of level 4 has the cooldown 6. The wagon "lost" names a
// template that is never written, so that its load fails.
constexpr const char* kDocument = R"({"combat": {
  "wagons": [
    {"id": "van", "wagonId": "Van", "weaponId": ["Gun1", "Gun2"]}, {"id": "tea", "wagonId": "Tea"},
    {"id": "engine", "wagonId": "Engine", "weaponId": ["Gun1"], "category": "locomotive"},
    {"id": "rose", "wagonId": "Rose", "category": "locomotive", "hiddenLoadout": true}, {"id": "lost", "wagonId": "Nowhere"}],
  "weapons": [{"id": "gun", "entityIds": ["Gun3", "Gun4"]}, {"id": "bow", "entityIds": ["Gun1"]}],
  "perks": [{"id": "oil", "traits": [{"traits": ["a"]}, {"traits": ["a", "b"]}, {"traits": ["c"]}]}],
  "abilities": [{"id": "whistle", "name": "Whistle", "cooldown": [10, 8, 6]}, {"id": "tea break", "name": "Tea"}],
  "spawnables": [{"id": "dog", "gameplaySpawnerTag": "tail", "menuSpawnerTag": "door", "entityId": "Dog"}],
  "loadouts": [], "entityLevelUpgrades": [], "entityParameters": [{"entityId": "train", "parameters": [{"Parameter": "MAX_SPEED", "Value": 6}]}],
  "common": {"initialEntities": [{"Id": "engine"}, {"Id": "van"}], "initialUnlockedEntities": [],
             "energyAmountPerSecond": 1, "energyMaxAmount": 10},
  "gameplayInitialConditions": [{"id": "energy", "initialValue": 5, "enumValue": "InitialEnergy"}]}})";

// The length sets both the depth of the collider and the rear anchor, behind which the next wagon
// follows at a gap of 1. The two meshes are 1 and 2 wide, so a test can tell the wagon's level
// from the extents, which are half of that: 0.5 at level 1 and 1 at level 2.
std::string Wagon(const std::string& id, int length, const std::string& more = "") {
  return R"({"components": [
      {"type": "vantor.WagonView", "Collider": "#", "_railwayFollower": "#", "_vfxRoot": "#roof")" +
         more + R"(},
      {"type": "vantor.RailwayDependentFollower", "_endAnchor": "#rear"},
      {"type": "engine.BoxCollider", "size": [2, 3, )" +
         std::to_string(length) + R"(]},
      {"type": "engine.MeshRenderer"},
      {"type": "vantor.EntityWagonView", "_upgradeId": ")" +
         id + R"(", "_wagonMeshFilter": "#", "_weaponHolder": "#roof",
       "_wagonMeshes": [{"parts": [{"size": [1, 1, 1]}]}, {"parts": [{"size": [2, 1, 1]}]}]}],
    "children": [{"id": "roof", "name": "Roof"},
                 {"id": "rear", "name": "Rear", "transform": {"position": [0, 0, -)" +
         std::to_string(length) + "]}}]}";
}

// The outermost brace stays open, so that a caller can add more fields before closing it with "}".
// Components that are passed in have to end with a comma, as the EntityView comes after them.
std::string Entity(const std::string& id, const std::string& group, const std::string& components) {
  return R"({"name": ")" + id + R"(", "components": [)" + components + R"({"type": "vantor.EntityView",
    "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": ")" +
         id + R"(", "Group": ")" + group + "\"}}]";
}

// A run's train on a straight track, with content of its own whose loads the test can hold back.
class TrainTest : public testing::Test {
 protected:
  TrainTest() : game(folder, kDocument) {
    Serve<SimulationService>(game.test);
    entities = Serve<EntityService>(game.test);
    Serve<PlayerStateService>(game.test);
    Serve<GameplayService>(game.test);
    SceneObject::Create("Railways")->Add<RailwaysController>();
    // The track runs straight along z, so a linear position of 100 is also a z of 100, which the
    // tests below count on.
    const Vector3 tangent{0, 0, 300}, end{0, 0, 900};
    const RailwaysData track({{{}, {{{{}, -tangent, tangent, {}}, {end, -tangent, tangent, {}}}, false}}});
    game.bus->Raise(RailwaysUpdated{track});

    Put("Engine", Wagon("engine", 6, R"(, "_isLocomotive": true)"));
    // One unit longer than Engine, which moves the wagon behind it from -7 to -8 and so shows
    // which locomotive is there. Its upgrade id is "engine", not "rose".
    Put("Rose", Wagon("engine", 7, R"(, "_isLocomotive": true)"));
    Put("Van", Wagon("van", 4));
    Put("Tea", Wagon("tea", 4));
    for (const char* gun : {"Gun1", "Gun2", "Gun3", "Gun4"}) Put(gun, Entity(gun, "DEFAULT", "") + "}");
    Put("Ability", Entity("ability", "ABILITY", R"({"type": "vantor.EntityAbility"}, )") + "}");
    const std::string train = R"(
      {"type": "vantor.WagonSpawnerView", "_trainEntityView": "#"}, {"type": "vantor.EntityRailsMovement"},
      {"type": "vantor.LoadoutPerkApplier"}, {"type": "vantor.LoadoutSpawnableApplier"}, {"type": "vantor.TrainDamageListenerPlugin"},
      {"type": "vantor.LoadoutAbilityApplier", "_abilityPrefab": "Ability", "_abilityParent": "#"},
      {"type": "vantor.EntityPlayer", "_wagonSpawnerView": "#"}, )";
    Put("Train", Entity("train", "PLAYER", train) + "}");
    // The same train with a PoolableEntity in front, for the test that takes it from a pool.
    Put("PooledTrain", Entity("train", "PLAYER", R"({"type": "vantor.PoolableEntity"}, )" + train) + "}");
    for (const char* trait : {"a", "b", "c"})
      Write(std::string(trait) + ".asset.json", R"({"type": "vantor.TraitDefinitionSO"})");
    // Comes after the files are written. Tests that write more templates later mount the folder
    // again before they load them.
    Content::Current().Mount(folder.path / "own");
    AssetLoader::Current().SetGate(gate);
    // What was logged while setting up must not count in tests that look at the log.
    game.test.log.clear();
  }
  void Write(const std::string& name, const std::string& text) {
    std::filesystem::create_directories(folder.path / "own");
    std::ofstream(folder.path / "own" / name) << text;
  }
  void Put(const std::string& name, const std::string& text) { Write(name + ".template.json", text); }

  // Also points spawner at the new train, so Row and Guns speak of the latest one. With the gate
  // still holding, the wagons aren't there yet when this returns.
  EntityController& SpawnTrain() {
    const auto object = Content::Current().Load<Template>("Train")->Instantiate();
    spawner = object->Get<WagonSpawnerView>();
    return object->Get<EntityView>()->Controller();
  }
  // Ten rounds, because one load leads to another: a wagon must be there before its gun is asked
  // for. Releasing takes the first entry until none is left, as the list changes with each
  // release, and the frame after it lets the new loads begin.
  void LoadAll() {
    for (int i = 0; i < 10; ++i) {
      while (!gate->Waiting().empty()) gate->Release(gate->Waiting()[0]);
      game.test.Frames();
    }
  }
  // Adds levels to those the player has, so one level for a wagon owned from the start makes it
  // level 2. The mask names the part of the loadout that is told to update; nothing is loaded yet
  // on return.
  void Add(const std::string& id, ELoadoutMask mask, int level = 1) {
    game.upgrades->AddEntityLevel(id, level, EUpgradeType::RoguelikeIngame);
    game.loadout->UpdateLoadout(mask);
  }
  // "engine 0, van -7"
  std::string Row() const {
    std::string row;
    // Places are relative to the first wagon, which therefore reads 0 wherever the train is. No
    // slot may be empty here, as none is checked.
    for (const auto& wagon : spawner->Wagons()) {
      row += engine::Format(
          "{0}{1} {2}", row.empty() ? "" : ", ", wagon->WagonId(),
          wagon->RailwayFollower()->LinearPosition() - spawner->Wagons()[0]->RailwayFollower()->LinearPosition());
    }
    return row;
  }
  // The guns on the roof of a wagon that belong to the train, and how many others there are.
  std::string Guns(size_t wagon) const {
    std::string guns;
    // Names are joined without a separator, and an empty roof gives "". A plain "Gun1" in an
    // expectation thus also says that its parent is the player's entity.
    for (const auto& gun : spawner->Wagons()[wagon]->Owner().GetAllInChildren<EntityView>()) {
      guns += gun->Name() + (gun->Parent().Get() == entities->TryGettingPlayerEntity() ? "" : " alone");
    }
    return guns;
  }

  // The order matters: game is built from folder, and gate has to exist before the constructor's
  // body sets it.
  TestFolder folder;
  LoadoutGame game;
  Ref<EntityService> entities;
  Ref<WagonSpawnerView> spawner;
  Ptr<HeldLoads> gate = New<HeldLoads>();
};

TEST_F(TrainTest, WagonsFollowTheLoadout) {
  EntityController& train = SpawnTrain();
  EXPECT_EQ(entities->TryGettingPlayerEntity(), &train);
  Add("tea", ELoadoutMask::WAGON);  // while the first ones are loading
  Add("gun", ELoadoutMask::WEAPON);
  // Engine and Van, the two the player starts with. The tea wagon has to wait for its turn.
  EXPECT_EQ(gate->Waiting().size(), 2u);
  LoadAll();
  // The engine is 6 long and the van 4, with a gap of 1 behind each: 6 + 1 = 7, and 7 + 4 + 1 =
  // 12. The last wagon's gap counts for the length as well, hence 17 below.
  EXPECT_EQ(Row(), "engine 0, van -7, tea -12");
  EXPECT_EQ(spawner->TrainLength(), 17);
  EXPECT_EQ(spawner->NotLocomotiveCount(), 2);
  EXPECT_EQ(train.Transforms().vfx, spawner->Locomotive()->DefaultVfxTransform());
  EXPECT_EQ(Guns(0), "Gun3");

  const Ref<WagonView> van = spawner->Wagons()[1];
  // Place 9 is past the end and means the last one. The cars are equally long, so they just trade
  // places.
  game.loadout->ChangeOrder("van", 9, false);
  spawner->ResortWagons();
  EXPECT_EQ(Row(), "engine 0, tea -7, van -12");
  // One wagon goes while another can't be loaded. The van has to close up to -7 and be the same
  // object as before, not a new one.
  game.upgrades->ResetEntityLevels("tea");
  Add("lost", ELoadoutMask::WAGON);
  LoadAll();
  EXPECT_EQ(Row(), "engine 0, van -7");
  EXPECT_EQ(spawner->Wagons()[1], van);
  EXPECT_TRUE(game.test.Logged("Nowhere", LogKind::Error));
  Add("tea", ELoadoutMask::WAGON);
  LoadAll();
  EXPECT_EQ(Row(), "engine 0, van -7, tea -12") << "one that can't be had is in nobody's way";
}

// It has the levels of the player's own one, and at no time are there two of them or none.
TEST_F(TrainTest, GearBringsAnotherLocomotive) {
  const auto wear = [&](std::vector<LoadoutConfigDTO> brings) {
    game.bus->Raise(ImpactRecalculationRequested{.loadouts = std::move(brings)});
  };
  // Looks at the train in each frame before letting more loads through, so a moment with two
  // locomotives, none, or one in the wrong place would be caught. The row may be the old or the
  // new one, but nothing in between.
  const auto loadAll = [&](const std::string& before, const std::string& after) {
    for (int i = 0; i < 10; ++i) {
      game.test.Frames();
      EXPECT_TRUE(Row() == before || Row() == after) << Row();
      EXPECT_EQ(spawner->Transform().Children().size(), 2u);
      ASSERT_TRUE(spawner->Locomotive());
      EXPECT_NEAR(spawner->Locomotive()->Transform().Position().z, 100, 0.01f);
      while (!gate->Waiting().empty()) gate->Release(gate->Waiting()[0]);
    }
    EXPECT_EQ(Row(), after);
  };
  LoadoutConfigDTO rose;
  rose.entityId = "rose";
  rose.level = 1;
  EntityController& train = SpawnTrain();
  LoadAll();
  train.GetEntityComponent<EntityRailsMovement>()->SetLinearPosition(100);
  // Raises the player's own locomotive to level 2, while the gear's rose says level 1. The wider
  // mesh below shows that the player's level wins.
  Add("engine", ELoadoutMask::WAGON);
  wear({rose});
  loadAll("engine 0, van -7", "rose 0, van -8");
  EXPECT_EQ(Guns(0), "Gun1");
  EXPECT_EQ(spawner->Wagons()[0]->Get<MeshRenderer>()->GetMesh()->LocalBounds().extents.x, 1) << "level 2";
  EXPECT_EQ(train.Transforms().vfx, spawner->Locomotive()->DefaultVfxTransform());
  EXPECT_EQ(game.loadout->GetWagons(false)[0]->id, "engine") << "whose level the player is shown";

  // Taking the gear off starts a change to the engine, and putting it on again must call that off.
  // Before and after are the same row, so the engine may not show up in any frame.
  wear({});
  wear({rose});  // while the other one is loading
  loadAll("rose 0, van -8", "rose 0, van -8");
  wear({});
  loadAll("rose 0, van -8", "engine 0, van -7");
}

// Such as one from a server's bundle, while the player is offline.
TEST_F(TrainTest, ThePlayersOwnLocomotivePullsWhereThatOfHisGearCannotBeHad) {
  // The template is gone but the document still lists the wagon, so the load fails and logs an
  // error.
  std::filesystem::remove(folder.path / "own" / "Rose.template.json");
  LoadoutConfigDTO rose;
  rose.entityId = "rose";
  rose.level = 1;
  game.bus->Raise(ImpactRecalculationRequested{.loadouts = {rose}});
  SpawnTrain();
  LoadAll();
  // The wagon goes by the id "rose" but is built from the engine: 6 + 1 puts the van at -7, where
  // the real one would put it at -8.
  EXPECT_EQ(Row(), "rose 0, van -7") << "as long as the player's own one";
  EXPECT_TRUE(game.test.Logged("Rose", LogKind::Error));
  const Ref<WagonView> engine = spawner->Locomotive();
  Add("engine", ELoadoutMask::WAGON);
  LoadAll();
  // The upgrade has to reach the locomotive that stands in, without trying for the missing one and
  // replacing it.
  EXPECT_EQ(spawner->Locomotive(), engine);
  EXPECT_EQ(engine->Get<MeshRenderer>()->GetMesh()->LocalBounds().extents.x, 1) << "level 2";
}

TEST_F(TrainTest, ATrainMayEndWhileEverythingIsLoading) {
  Add("oil", ELoadoutMask::PERK);
  for (int life = 0; life < 2; ++life) {  // wagons are loading, then guns
    EntityController& train = SpawnTrain();
    if (life == 1) gate->Release("Engine");
    game.test.Frames(3);
    // The train is gone before its loads are let through. What arrives afterwards must find that
    // out: a gun created too late would remain among the controllers, and a load that touches the
    // dead train would likely leave a warning or an error in the log.
    train.EventDispatcher()->Raise<DoResetEntityEvent>();
    game.test.Frames();
    LoadAll();
    EXPECT_TRUE(entities->GetControllers().IsEmpty());
  }
  for (const LogEntry& entry : game.test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
}

TEST_F(TrainTest, GunsFollowTheLevelAndBelongToTheTrain) {
  EntityController& first = SpawnTrain();
  gate->Release("Engine");
  gate->Release("Van");
  game.test.Frames(3);
  // The engine and the van each ask for their own gun, and both lists begin with Gun1.
  EXPECT_EQ(gate->Waiting(), (std::vector<std::string>{"Gun1", "Gun1"}));
  // The van is level 2 when the first gun arrives, so it must end up with Gun2 alone, not with
  // both.
  Add("van", ELoadoutMask::WAGON);  // while the gun of its first level is loading
  LoadAll();
  EXPECT_EQ(Guns(0) + ", " + Guns(1), "Gun1, Gun2");
  EXPECT_EQ(spawner->Wagons()[1]->Get<MeshRenderer>()->GetMesh()->LocalBounds().extents.x, 1);

  // Gear: the first weapon in the player's order replaces the locomotive's, at the locomotive's level.
  Add("gun", ELoadoutMask::WEAPON);
  // The bow comes after the gun in the player's order, so it has no say. The engine's nine further
  // levels go past the gun's two entries, which gives the last one, Gun4.
  Add("bow", ELoadoutMask::WEAPON);
  Add("engine", ELoadoutMask::WAGON, 9);
  LoadAll();
  EXPECT_EQ(Guns(0), "Gun4");
  // With no weapon left, the locomotive goes back to the gun from its own list. That has a single
  // entry, so it is Gun1 at this high level too.
  game.upgrades->ResetEntityLevels("gun");
  game.upgrades->ResetEntityLevels("bow");
  game.loadout->UpdateLoadout(ELoadoutMask::WEAPON);
  LoadAll();
  EXPECT_EQ(Guns(0), "Gun1");

  // Everything is loaded by now, so the next train has its wagons before it is an entity.
  first.EventDispatcher()->Raise<DoResetEntityEvent>();
  game.test.Frames();
  EXPECT_EQ(entities->TryGettingPlayerEntity(), nullptr);
  Add("gun", ELoadoutMask::WEAPON);
  // A plain gate holds nothing back, so a few frames are enough from here on.
  AssetLoader::Current().SetGate(New<LoadGate>());
  SpawnTrain();
  game.test.Frames(2);
  EXPECT_EQ(Guns(0) + ", " + Guns(1), "Gun4, Gun2");
}

TEST_F(TrainTest, EnergyGrowsAndIsSpent) {
  EXPECT_FALSE(EntityEnergy::Cached().Get());
  Put("Energy", Entity("energy", "ENERGY", R"({"type": "vantor.EntityEnergy"}, )") + "}");
  Content::Current().Mount(folder.path / "own");
  std::string told;
  game.bus->AddListener<EnergyUpdatedEvent>(
      [&](const EnergyUpdatedEvent& event) { told += std::to_string(event.Amount) + " "; });
  game.bus->AddListener<AnalyticsManaCapReachedEvent>([&](const AnalyticsManaCapReachedEvent&) { told += "full "; });
  const auto shown = New<EnergyRequirementHelper>();
  // The helper is made before there is an energy entity. It reads 0 until then and has to find the
  // entity later by itself.
  EXPECT_EQ(shown->GetEnergyAmount(), 0);
  int changes = 0;
  shown->RegisterToEnergyAmountChanged([&](const EntityParameterDTO&) { ++changes; });
  const auto object = Content::Current().Load<Template>("Energy")->Instantiate();
  const EntityEnergy::Cached energy;
  ASSERT_TRUE(energy.Get());
  EXPECT_EQ(energy.Get()->Amount(), 5);
  // Energy grows with the simulation, so three seconds of pause add nothing to the 5 it starts
  // with.
  const auto pause = Ref(Serve<SimulationService>(game.test))->Pause();
  game.test.Seconds(3);
  EXPECT_EQ(energy.Get()->Amount(), 5);
  pause->Dispose();
  // 24 / 15 = 1.6 seconds at 1 per second make 6.6. Spending 2.9 leaves 3.7, while the mission is
  // told the whole part, 2.
  game.test.Frames(24);  // of a fifteenth of a second, the most that one counts
  energy.Get()->SpendEnergy(2.9f);
  EXPECT_EQ(game.missions->Take(), "SpendEnergy 2 ;");
  EXPECT_NEAR(energy.Get()->Amount(), 3.7f, 0.01f);
  EXPECT_TRUE(energy.Get()->HasEnoughEnergy(3));
  EXPECT_FALSE(energy.Get()->HasEnoughEnergy(4));
  // A negative amount is ignored. Had it been taken off, the seven seconds that follow would end
  // at 7 and not at the cap of 10.
  energy.Get()->AddEnergy(-5);
  game.test.Frames(15 * 7);
  EXPECT_EQ(energy.Get()->Amount(), 10);
  EXPECT_EQ(shown->GetEnergyAmount(), 10);
  changes = 0;
  // Spending more than there is stops at 0, and listeners hear of it once.
  energy.Get()->SpendEnergy(99);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(energy.Get()->Amount(), 0);
  // Whole units are told, and just when they change: 6.6 is told as 6 and 3.7 as 3. "full" comes
  // once, although frames go on after the cap is reached.
  EXPECT_EQ(std::exchange(told, {}), "5 6 3 4 5 6 7 8 9 10 full 0 ");
  // The closest value below the cap. The next growth has to tell both 10 and full again, even from
  // so small a step.
  energy.Get()->Controller().SetParameter(P::AMOUNT, std::nextafter(10.0f, 0.0f));
  game.test.Frames(5);
  EXPECT_EQ(told, "10 full ");
}

TEST_F(TrainTest, PerksAndAbilitiesFollowTheLoadout) {
  std::string told;
  game.bus->AddListener<EntityAbilityCreated>(
      [&](const EntityAbilityCreated& event) { told += "+" + event.ability.Id() + " "; });
  game.bus->AddListener<EntityAbilityUpdated>(
      [&](const EntityAbilityUpdated& event) { told += event.ability.Id() + " "; });
  game.bus->AddListener<EntityAbilityDestroyed>(
      [&](const EntityAbilityDestroyed& event) { told += "-" + event.ability.Id() + " "; });
  // Hands over what was told and empties it, so each expectation covers the time since the last
  // one.
  const auto take = [&] { return std::exchange(told, {}); };
  Add("whistle", ELoadoutMask::ABILITY);
  EntityController& train = SpawnTrain();
  const auto traits = [&] {
    std::string all;
    for (const Ptr<Trait>& trait : train.Model().Traits().Traits())
      all += trait->Id() + std::to_string(trait->Level()) + " ";
    return all;
  };
  // Abilities are there as soon as the train is, without anything passing the gate.
  EXPECT_EQ(take(), "+whistle ");
  LoadAll();
  EXPECT_EQ(traits(), "");
  Add("oil", ELoadoutMask::PERK);
  Add("oil", ELoadoutMask::PERK);  // while the first trait is loading
  LoadAll();
  // Two levels of oil pick the second entry, a and b, and the traits take on the perk's level. The
  // second change must not leave a doubled trait behind.
  EXPECT_EQ(traits(), "a2 b2 ");
  // Oil is level 3 now, but the mask speaks of wagons, so the perks stay as they are.
  Add("oil", ELoadoutMask::WAGON);
  EXPECT_EQ(traits(), "a2 b2 ");
  Add("oil", ELoadoutMask::PERK, 2);
  LoadAll();
  // 3 + 2 = 5, past the three entries, so the last one counts: c at level 5. The traits of the
  // earlier entry are removed.
  EXPECT_EQ(traits(), "c5 ");

  Add("whistle", ELoadoutMask::ABILITY, 3);
  Add("tea break", ELoadoutMask::ABILITY);
  // The first change updates the whistle; the second updates it once more and creates the other
  // ability.
  EXPECT_EQ(take(), "whistle whistle +tea break ");
  EntityController* whistle =
      entities->GetController(EntityControllerRequest(EEntityGroup::ABILITY).ConfigId("ability"));
  EXPECT_EQ(whistle->GetParameterValue(P::MAX_COOLDOWN), 6);
  EXPECT_EQ(whistle->View()->Name(), "Whistle");
  game.upgrades->ResetEntityLevels("whistle");
  game.loadout->UpdateLoadout(ELoadoutMask::ABILITY);
  EXPECT_EQ(take(), "-whistle tea break ");

  train.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_EQ(take(), "-tea break ");
  // The appliers of a train that has ended must no longer listen, or this would bring its
  // abilities back.
  game.loadout->UpdateLoadout(ELoadoutMask::ALL);
  EXPECT_EQ(take(), "");
}

TEST_F(TrainTest, ATrainComesBackFromItsPoolAsGoodAsNew) {
  Write("PoolServiceConfig.asset.json", R"({"type": "PoolingSystem.PoolServiceConfig",
        "PoolConfigs": [{"prefab": "PooledTrain", "preLoadAddressable": true}]})");
  Content::Current().Mount(folder.path / "own");
  // The pool is filled by awaiting it, so loads mustn't be held here.
  AssetLoader::Current().SetGate(New<LoadGate>());
  Serve<ManagersLocatorService>(game.test);
  game.test.Await(SceneObject::Create("Pools")->Add<ObjectPoolingManager>().InitializePools());
  Add("whistle", ELoadoutMask::ABILITY);
  Add("oil", ELoadoutMask::PERK);
  int created = 0, updated = 0;
  game.bus->AddListener<EntityAbilityCreated>([&](const EntityAbilityCreated&) { ++created; });
  game.bus->AddListener<EntityAbilityUpdated>([&](const EntityAbilityUpdated&) { ++updated; });

  const PoolableAssetReference reference{AssetReference("PooledTrain")};
  Ref<SceneObject> before;
  for (int life = 1; life <= 3; ++life) {
    const auto object = game.test.Await(reference.TryGet({}, {}));
    // From the second life on it has to be the object of the first, or the test would say nothing
    // about reuse.
    EXPECT_TRUE(!before || before == object);
    before = object;
    spawner = object->Get<WagonSpawnerView>();
    EntityController& train = object->Get<EntityView>()->Controller();
    game.test.Frames(5);
    EXPECT_EQ(entities->TryGettingPlayerEntity(), &train);
    EXPECT_EQ(Row() + " " + Guns(0) + " " + Guns(1), "engine 0, van -7 Gun1 Gun1");
    train.GetEntityComponent<EntityRailsMovement>()->SetLinearPosition(100);
    game.test.Frames();
    EXPECT_NEAR(spawner->Wagons()[1]->Transform().Position().z, 93, 0.01f);
    game.loadout->UpdateLoadout(ELoadoutMask::ABILITY);
    EXPECT_EQ(created, life);
    // One update per life. A listener left over from an earlier life would make the count run
    // ahead, to 3 instead of 2 in the second. The single trait below guards against leftovers in
    // the same way.
    EXPECT_EQ(updated, life);
    EXPECT_EQ(train.Model().Traits().Traits().size(), 1u);
    train.EventDispatcher()->Raise<DoResetEntityEvent>();
    game.test.Frames(2);
  }
}

TEST_F(TrainTest, CouplingsReachForEachOtherAndWheelsRoll) {
  // Ends inside the position's list, so the caller supplies the numbers and the closing brackets,
  // as in "-1, 0, 0]}}".
  const auto half = [](const std::string& name) {
    return R"({"name": ")" + name + R"(", "components": [{"type": "vantor.WagonCouplingView", "_movableWrapper": "#)" +
           name + R"(/Bar", "_minOffset": 0.2, "_maxOffset": 0.6}], "id": ")" + name +
           R"(", "children": [{"name": "Bar"}], "transform": {"position": [)";
  };
  const std::string wheel =
      R"({"name": "Wheel", "components": [{"type": "vantor.WheelView"}, {"type": "engine.MeshRenderer", "mesh": {"parts": [{"size": [0.2, 1, 1]}]}}]})";
  Put("Car",
      R"({"components": [{"type": "vantor.WagonCouplingGroupView", "_wagonCouplingViews": ["#left", "#right"]}], "children": [)" +
          half("left") + "-1, 0, 0]}}, " + half("right") + "1, 0, 0]}}, " + wheel + "]}");
  Put("Odd", R"({"components": [{"type": "vantor.WagonCouplingGroupView"}]})");
  Content::Current().Mount(folder.path / "own");
  const auto front = Content::Current().Load<Template>("Car")->Instantiate();
  const auto back = Content::Current().Load<Template>("Car")->Instantiate();
  const auto odd = Content::Current().Load<Template>("Odd")->Instantiate();
  // Turned about, the front car's left half is at x 1, facing the right half of the other. They
  // are 1 apart, so each bar reaches to the middle, 0.5, which lies between its offsets 0.2 and
  // 0.6.
  front->Transform().SetPose({0, 0, 1}, Quaternion::FromEuler({0, 180, 0}));
  using Group = WagonCouplingGroupView;
  // Two couplings against none can't be paired, which is logged.
  Group::Couple(*front->Get<Group>(), *odd->Get<Group>());
  EXPECT_TRUE(game.test.Logged("different count of WagonCouplingViews", LogKind::Error));
  Group::Couple(*front->Get<Group>(), *back->Get<Group>());
  game.test.Frames();
  for (const char* bar : {"left/Bar", "right/Bar"}) {
    EXPECT_NEAR(front->Transform().Find(bar)->Position().z, 0.5f, 0.001f);
    EXPECT_NEAR(back->Transform().Find(bar)->Position().z, 0.5f, 0.001f);
  }
  const engine::Transform& rolling = *back->Transform().Find("Wheel");
  // A wheel 1 high has a circumference of pi, so pi / 4 is a quarter turn. The cars are now about
  // 1.79 apart and half of that, 0.89, is beyond the reach of a bar, which stops at 0.6.
  back->Transform().SetPosition({0, 0, -std::numbers::pi_v<float> / 4});  // a quarter round
  game.test.Frames();
  EXPECT_NEAR(back->Transform().Find("left/Bar")->LocalPosition().z, 0.6f, 0.001f);
  EXPECT_NEAR((rolling.Up() - kForward).Length(), 0, 0.01f);
  // The car stands still in this frame, so the wheel mustn't turn any further.
  game.test.Frames();
  EXPECT_NEAR((rolling.Up() - kForward).Length(), 0, 0.01f);
}

TEST_F(TrainTest, CompanionsComeOnceAndHide) {
  // Two places that differ by tag: the dog's entry names "tail" for a run and "door" for the menu.
  // Their update behaviour keeps them from spawning on their own.
  for (const std::string place : {"tail", "door"}) {
    Put(place, R"({"name": ")" + place + R"(", "components": [{"type": "vantor.EntitySpawner", "_updateBehaviours":
        {"_updateBehaviours": [{"type": "vantor.NeverUpdateBehaviourSO"}]}}, {"type": "vantor.EntityView", "_entityConfig":
        {"type": "vantor.EntityConfigSO", "Id": "place", "Group": "SPAWNER", "Tags": [")" +
                   place + "\"]}}]}");
  }
  Put("Dog", Entity("dog", "DEFAULT", "") + "}");
  Put("MenuTrain", Entity("menu", "PLAYER",
                          R"({"type": "vantor.LoadoutSpawnableApplier"}, {"type": "vantor.EntityMainMenuPlayer"}, )") +
                       "}");
  Content::Current().Mount(folder.path / "own");
  const auto tail = Content::Current().Load<Template>("tail")->Instantiate();
  const auto door = Content::Current().Load<Template>("door")->Instantiate();
  const auto dogs = [&] { return entities->GetControllers(EntityTags::spawneable).Count(); };
  const auto parent = [&] { return entities->GetController(EntityTags::spawneable)->View()->Parent()->View()->Name(); };

  // The dog comes from gear here, as it is never added to the loadout, and brings its damage of 7
  // along.
  game.bus->Raise(ImpactRecalculationRequested{.spawnables = {{&game.config->combat.spawnables[0], {{P::DAMAGE, 7}}}}});
  SpawnTrain();
  game.loadout->UpdateLoadout(ELoadoutMask::SPAWNABLE);  // while the first one is loading
  LoadAll();
  EXPECT_EQ(dogs(), 1u);
  EXPECT_EQ(entities->GetController(EntityTags::spawneable)->GetParameterValue(P::DAMAGE), 7);
  EXPECT_EQ(parent(), "tail");
  game.bus->Raise(SpawnablesAvabilityChanged{false});
  // An update while companions are unavailable must not bring the dog back.
  game.loadout->UpdateLoadout(ELoadoutMask::SPAWNABLE);
  LoadAll();
  EXPECT_EQ(dogs(), 0u);
  game.bus->Raise(SpawnablesAvabilityChanged{true});
  LoadAll();
  EXPECT_EQ(dogs(), 1u);

  // The menu's train takes over as the player's entity. One dog in all, now at the door, means the
  // one at the tail is gone.
  entities->SetPlayerEntity(nullptr);
  Content::Current().Load<Template>("MenuTrain")->Instantiate();
  LoadAll();
  EXPECT_EQ(dogs(), 1u);
  EXPECT_EQ(parent(), "door");
}

TEST_F(TrainTest, TheTrainOfTheMenuDrivesBeforeAChapter) {
  Put("MenuTrain", Entity("menu", "PLAYER", R"({"type": "vantor.EntityParameterInitializer", "_baseUpgradeId": "train"},
      {"type": "vantor.EntityMainMenuPlayer", "_continueChapterPositionOffset": 40}, )") +
                       "}");
  Content::Current().Mount(folder.path / "own");
  // Packs position, speed and top speed into a vector, so that one comparison covers all three. A
  // new train is made each time, since the values are set at its start.
  const auto numbers = [] {
    EntityController& train =
        Content::Current().Load<Template>("MenuTrain")->Instantiate()->Get<EntityView>()->Controller();
    return Vector3(train.GetParameterValue(P::CURRENT_POSITION), train.GetParameterValue(P::CURRENT_SPEED),
                   train.GetParameterValue(P::MAX_SPEED));
  };
  // The top speed of 6 is that of "train", which the initializer names as its base, and the train
  // already goes at it.
  EXPECT_EQ(numbers(), Vector3(40, 6, 6));
  game.stages->SetCurrentChapter(1);
  game.stages->SetNextStage();
  EXPECT_EQ(numbers(), Vector3(0, 0, 0));
}

TEST(PlayerStateTest, CanBeResetBeforeItsStart) {
  TestApp test;
  // The service is made without being served, so nothing has set it up when it is reset.
  EXPECT_NO_THROW(New<PlayerStateService>()->ResetService());
}

struct TestTrainRoad : Shared, ITrainRoadRewards {
  std::vector<EntityParameterBaseValue> RewardsFor(const EntityController& entity) override {
    // Rewards are for the train alone; without this, guns and abilities would get them too.
    if (entity.Id() != "train") return {};
    return {{P::MAX_HEALTH, 20}, {P::ATTACK, 1}, {P::HEALING, 3}};
  }
};

TEST_F(TrainTest, GearAndTheTrainRoadAddUp) {
  const auto trainRoad = New<TestTrainRoad>();
  entities->SetTrainRoad(Ref<ITrainRoadRewards>(trainRoad.Get()));
  EntityController& bare = SpawnTrain();
  EXPECT_EQ(bare.GetParameterValue(P::MAX_HEALTH), 20);
  bare.EventDispatcher()->Raise<DoResetEntityEvent>();
  game.test.Frames();

  // Gear replaces what earlier gear gave and is added to the road's rewards: 700 + 20 = 720, then
  // 1000 + 20 = 1020, not 1720.
  const auto equip = [&](float health) {
    game.bus->Raise(ImpactRecalculationRequested{.playerParameters = {{P::MAX_HEALTH, health}, {P::ATTACK, 40}}});
  };
  equip(700);
  EntityController& train = SpawnTrain();
  EXPECT_EQ(train.GetParameterValue(P::MAX_HEALTH), 720);
  equip(1000);
  EXPECT_EQ(train.GetParameterValue(P::MAX_HEALTH), 1020);
  EXPECT_EQ(train.GetParameterValue(P::ATTACK), 41);
  EXPECT_EQ(train.GetParameterValue(P::HEALING), 3);
  // Attack is missing this time, so its 40 must go and the road's 1 remain.
  game.bus->Raise(ImpactRecalculationRequested{.playerParameters = {{P::MAX_HEALTH, 600}}});
  EXPECT_EQ(train.GetParameterValue(P::MAX_HEALTH), 620);
  EXPECT_EQ(train.GetParameterValue(P::ATTACK), 1) << "without that gear";
  game.bus->Raise(ImpactRecalculationRequested{});
  EXPECT_EQ(train.GetParameterValue(P::MAX_HEALTH), 20);
}

TEST_F(TrainTest, AHitFindsItsWagon) {
  EntityController& train = SpawnTrain();
  const auto plugin = train.View()->Get<TrainDamageListenerPlugin>();
  Ray normal;
  Ref<SceneObject> target;
  // No wagon is loaded yet, so the hit stays with the train itself.
  plugin->ProcessHit({{5, 0, 50}, -kRight}, normal, target);
  EXPECT_EQ(target, &train.View()->Owner());
  LoadAll();
  train.GetEntityComponent<EntityRailsMovement>()->SetLinearPosition(50);
  game.test.Frames();
  struct Case {
    Ray hit;
    size_t wagon;
    Vector3 normal;
  };
  // The engine is at z 50 and the van at 43. The first hit begins inside the van, yet gets the
  // normal of its outer side. The second comes from behind and meets the van before the engine.
  // The third passes at height 9 over wagons 3 high, so it falls to the first wagon and keeps the
  // normal pointing against the hit.
  const Case cases[] = {
      {{{0.5f, 0, 43}, -kRight}, 1, kRight},  // from inside the van
      {{{0, 0, 0}, kForward}, 1, -kForward},  // through both
      {{{0, 9, 50}, kRight}, 0, -kRight},     // beside the train
  };
  for (const Case& c : cases) {
    // The target still holds the wagon of the case before, which must not influence this one.
    plugin->ProcessHit(c.hit, normal, target);
    EXPECT_EQ(target, &spawner->Wagons()[c.wagon]->Owner());
    EXPECT_NEAR((normal.direction - c.normal).Length(), 0, 0.01f);
  }
}

}  // namespace
}  // namespace vantor
