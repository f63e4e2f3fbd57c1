#include <gtest/gtest.h>

#include <fstream>

#include "engine/collision/Collider.h"
#include "engine/collision/Types.h"
#include "engine/content/AssetLoader.h"
#include "engine/navigation/Types.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Types.h"
#include "entities/damage/Types.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "entities/model/Types.h"
#include "entities/movement/EntityRailsMovement.h"
#include "entities/movement/Types.h"
#include "entities/targeting/Types.h"
#include "loadout/conditions/GameplayInitialConditionsService.h"
#include "loadout/conditions/Types.h"
#include "loadout/items/Types.h"
#include "loadout/upgrades/Types.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "player/saves/Types.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "progress/rewards/Types.h"
#include "railway/Types.h"
#include "run/train/EntityAbility.h"
#include "run/train/EntityEnergy.h"
#include "run/train/EntityPlayer.h"
#include "run/train/TrainDamageListenerPlugin.h"
#include "run/train/Types.h"
#include "run/train/WagonSpawnerView.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

constexpr const char* kDocument = R"({"combat": {
  "wagons": [
    {"id": "van", "wagonId": "Van", "weaponId": ["Gun1", "Gun2"]}, {"id": "tea", "wagonId": "Tea"},
    {"id": "engine", "wagonId": "Engine", "weaponId": ["Gun1"]}, {"id": "lost", "wagonId": "Nowhere"}],
  "weapons": [{"id": "gun", "entityIds": ["Gun3", "Gun4"]}, {"id": "bow", "entityIds": ["Gun1"]}],
  "perks": [{"id": "oil", "traits": [{"traits": ["a"]}, {"traits": ["a", "b"]}, {"traits": ["c"]}]}],
  "abilities": [{"id": "whistle", "name": "Whistle", "cooldown": [10, 8, 6]}, {"id": "tea break", "name": "Tea"}],
  "loadouts": [], "entityLevelUpgrades": [], "entityParameters": [],
  "common": {"initialEntities": [{"Id": "engine"}, {"Id": "van"}], "initialUnlockedEntities": [],
             "energyAmountPerSecond": 1, "energyMaxAmount": 10},
  "gameplayInitialConditions": [{"id": "energy", "initialValue": 5, "enumValue": "InitialEnergy"}]}})";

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

std::string Entity(const std::string& id, const std::string& group, const std::string& components) {
  return R"({"name": ")" + id + R"(", "components": [)" + components + R"({"type": "vantor.EntityView",
    "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": ")" +
         id + R"(", "Group": ")" + group + "\"}}]";
}

// A run's train on a straight track, with content of its own whose loads the test can hold back.
class TrainTest : public testing::Test {
 protected:
  TrainTest()
      : game(folder, kDocument,
             {&RegisterPlayerSavesTypes, &RegisterProgressRewardsTypes, &RegisterLoadoutItemsTypes,
              &RegisterLoadoutUpgradesTypes, &RegisterLoadoutConditionsTypes, &RegisterEntitiesModelTypes,
              &RegisterEntitiesTargetingTypes, &RegisterEntitiesMovementTypes, &RegisterRailwayTypes,
              &RegisterRunTrainTypes, &RegisterCollisionTypes, &RegisterPictureTypes, &RegisterNavigationTypes}) {
    missions = Serve<TestMissions>(game.test);
    Serve<GameProgressionService>(game.test);
    Serve<CurrencyService>(game.test);
    Serve<RewardService>(game.test);
    Serve<StagesService>(game.test);
    loadout = Serve<LoadoutService>(game.test);
    upgrades = Serve<UpgradeService>(game.test);
    Serve<GameplayInitialConditionsService>(game.test);
    Serve<SimulationService>(game.test);
    entities = Serve<EntityService>(game.test);
    SceneObject::Create("Railways")->Add<RailwaysController>();
    const Vector3 tangent{0, 0, 300}, end{0, 0, 900};
    const RailwaysData track({{{}, {{{{}, -tangent, tangent, {}}, {end, -tangent, tangent, {}}}, false}}});
    game.bus->Raise(RailwaysUpdated{track});

    Put("Engine", Wagon("engine", 6, R"(, "_isLocomotive": true)"));
    Put("Van", Wagon("van", 4));
    Put("Tea", Wagon("tea", 4));
    for (const char* gun : {"Gun1", "Gun2", "Gun3", "Gun4"}) Put(gun, Entity(gun, "DEFAULT", "") + "}");
    Put("Ability", Entity("ability", "ABILITY", R"({"type": "vantor.EntityAbility"}, )") + "}");
    Put("Train", Entity("train", "PLAYER", R"(
      {"type": "vantor.WagonSpawnerView", "_trainEntityView": "#"}, {"type": "vantor.EntityRailsMovement"},
      {"type": "vantor.LoadoutPerkApplier"}, {"type": "vantor.TrainDamageListenerPlugin"},
      {"type": "vantor.LoadoutAbilityApplier", "_abilityPrefab": "Ability", "_abilityParent": "#"},
      {"type": "vantor.EntityPlayer", "_wagonSpawnerView": "#"}, )") +
                     "}");
    for (const char* trait : {"a", "b", "c"})
      Write(std::string(trait) + ".asset.json", R"({"type": "vantor.TraitDefinitionSO"})");
    Content::Current().Mount(folder.path / "own");
    AssetLoader::Current().SetGate(gate);
    game.test.log.clear();
  }
  void Write(const std::string& name, const std::string& text) {
    std::filesystem::create_directories(folder.path / "own");
    std::ofstream(folder.path / "own" / name) << text;
  }
  void Put(const std::string& name, const std::string& text) { Write(name + ".template.json", text); }

  EntityController& SpawnTrain() {
    const auto object = Content::Current().Load<Template>("Train")->Instantiate();
    spawner = object->Get<WagonSpawnerView>();
    return object->Get<EntityView>()->Controller();
  }
  void LoadAll() {
    for (int i = 0; i < 10; ++i) {
      while (!gate->Waiting().empty()) gate->Release(gate->Waiting()[0]);
      game.test.Frames();
    }
  }
  void Add(const std::string& id, ELoadoutMask mask, int level = 1) {
    upgrades->AddEntityLevel(id, level, EUpgradeType::RoguelikeIngame);
    loadout->UpdateLoadout(mask);
  }
  // "engine 0, van -7"
  std::string Row() const {
    std::string row;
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
    for (const auto& gun : spawner->Wagons()[wagon]->Owner().GetAllInChildren<EntityView>()) {
      guns += gun->Name() + (gun->Parent().Get() == entities->TryGettingPlayerEntity() ? "" : " alone");
    }
    return guns;
  }

  TestFolder folder;
  ProgressGame game;
  Ref<TestMissions> missions;
  Ref<LoadoutService> loadout;
  Ref<UpgradeService> upgrades;
  Ref<EntityService> entities;
  Ref<WagonSpawnerView> spawner;
  Ptr<HeldLoads> gate = New<HeldLoads>();
};

TEST_F(TrainTest, WagonsFollowTheLoadout) {
  EntityController& train = SpawnTrain();
  EXPECT_EQ(entities->TryGettingPlayerEntity(), &train);
  Add("tea", ELoadoutMask::WAGON);  // while the first ones are loading
  Add("gun", ELoadoutMask::WEAPON);
  EXPECT_EQ(gate->Waiting().size(), 2u);
  LoadAll();
  EXPECT_EQ(Row(), "engine 0, van -7, tea -12");
  EXPECT_EQ(spawner->TrainLength(), 17);
  EXPECT_EQ(spawner->NotLocomotiveCount(), 2);
  EXPECT_EQ(train.Transforms().vfx, spawner->Locomotive()->DefaultVfxTransform());
  EXPECT_EQ(Guns(0), "Gun3");

  const Ref<WagonView> van = spawner->Wagons()[1];
  loadout->ChangeOrder("van", 9, false);
  spawner->ResortWagons();
  EXPECT_EQ(Row(), "engine 0, tea -7, van -12");
  upgrades->ResetEntityLevels("tea");
  Add("lost", ELoadoutMask::WAGON);
  LoadAll();
  EXPECT_EQ(Row(), "engine 0, van -7");
  EXPECT_EQ(spawner->Wagons()[1], van);
  EXPECT_TRUE(game.test.Logged("Nowhere", LogKind::Error));
  Add("tea", ELoadoutMask::WAGON);
  LoadAll();
  EXPECT_EQ(Row(), "engine 0, van -7, tea -12") << "one that can't be had is in nobody's way";
}

}  // namespace
}  // namespace vantor
