/*
 * Tests a generated level from its loading to the ground for walkers. The fixture writes small
 * templates into a folder, serves the services that the level needs and instantiates the level.
 * Its listeners write arriving tiles and finished updates into one string and keep the last track,
 * and the tests compare these with the places of the tiles. Some tests hold back the loading of
 * assets at a gate, to decide what arrives, what fails and when.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/collision/Collider.h"
#include "engine/content/ContentChecks.h"
#include "engine/content/Testing.h"
#include "engine/navigation/Navigation.h"
#include "engine/system/Testing.h"
#include "engine/types/Records.h"
#include "entities/model/EntityService.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "railway/RailwaySegment.h"
#include "world/biomes/BiomeService.h"
#include "world/level/DisableNavColliders.h"
#include "world/level/LevelEvents.h"
#include "world/level/NavMeshUpdateManager.h"
#include "world/level/StageGeneratorView.h"
#include "world/level/TileView.h"
#include "world/level/TilesView.h"

namespace vantor {
namespace {

using namespace engine;

// The stage used by most tests: five tiles with lengths of 50, 50, 50, 20 and 50, so their middles
// stand at 25, 75, 125, 160 and 195.
constexpr const char* kDocument = R"({"level_design": {
  "chapters": [{"id": "morning", "rewardId": "a"}],
  "stages": [{"stageId": "woods", "chapterId": "morning", "stagePools": ["A", "B", "A", "Short", "A"]}], "tilePools": []}})";

// The ground's top is at height 0. The wall covers x from 6 to 10 and has its collider on only
// while ground is built.
constexpr const char* kTile = R"({
  "components": [{"type": "vantor.TileView"}],
  "children": [
    {"name": "Ground", "components": [{"type": "engine.BoxCollider", "center": [0, -0.5, 0], "size": [20, 1, 50]}]},
    {"name": "Wall", "components": [{"type": "vantor.DisableNavColliders"}, {"type": "engine.BoxCollider", "center": [8, 1, 0], "size": [4, 2, 50]}]}
  ]})";

// The distances decide the numbers in the tests: tiles come within 40 of the train and go beyond
// 60 in front of it; ground comes within 30 and goes beyond 45. Short has two records, of which
// the second, with 20, has to win.
constexpr const char* kLevel = R"({
  "components": [
    {"type": "vantor.StageGeneratorView", "_tilesView": "#tiles", "_mapDesign": "#design",
     "_navMeshSurface": "#a", "_navMeshSurfaceVehicle": "#b", "_navMeshSurfaceFlying": "#c",
     "_tilesLoadingDistanceFromTrain": 40, "_tilesUnloadingDistanceInFrontOfTrain": 60},
    {"type": "vantor.NavMeshUpdateManager", "_navMeshTileActivationDistance": 30, "_navMeshTileDeactivationDistance": 45,
     "_navMeshSidesGenerationDistance": 20}],
  "children": [
    {"name": "Tiles", "id": "tiles", "components": [{"type": "vantor.TilesView", "_tilesDataSO": {"_tilesData": [
      {"_name": "Short", "_size": 7}, {"_name": "Short", "_size": 20, "_railways": {"splines": [{}]}}]}}]},
    {"name": "Design", "id": "design"},
    {"name": "A", "id": "a", "components": [{"type": "engine.NavigationSurface", "geometry": "Colliders"}]},
    {"name": "B", "id": "b", "active": false, "components": [{"type": "engine.NavigationSurface"}]},
    {"name": "C", "id": "c", "active": false, "components": [{"type": "engine.NavigationSurface"}]}
  ]})";

// The order matters: templates are written before they are mounted, and services and listeners are
// there before the level is instantiated. The log is cleared last, so a test sees only its own
// messages.
struct LevelTest : testing::Test {
  LevelTest() : game(folder, kDocument) {
    for (const char* name : {"A", "B", "Short"})
      std::ofstream(content / (std::string(name) + ".template.json")) << kTile;
    std::ofstream(content / "TestLevel.template.json") << kLevel;
    Content::Current().Mount(content);
    Serve<TestMissions>(game.test);
    Serve<CurrencyService>(game.test);
    Serve<RewardService>(game.test);
    Serve<StagesService>(game.test);
    Serve<BiomeService>(game.test);
    Serve<SimulationService>(game.test);
    Serve<ManagersLocatorService>(game.test);
    game.bus->AddListener<LevelTileLoaded>(
        EventDispatcher::Listener<LevelTileLoaded>([this](const LevelTileLoaded& event) {
          // A tile is told as its index after a plus and a finished update as a dot, so "+3+4."
          // means two tiles in one update.
          told += "+" + std::to_string(event.tileIndex);
          EXPECT_EQ(event.tilesCount, 5);
          EXPECT_EQ(event.tileView->Index(), event.tileIndex);
        }));
    game.bus->AddListener<LevelTilesActualized>(
        EventDispatcher::Listener<LevelTilesActualized>([this](const LevelTilesActualized&) { told += "."; }));
    game.bus->AddListener<RailwaysUpdated>(EventDispatcher::Listener<RailwaysUpdated>(
        [this](const RailwaysUpdated& event) { railways = event.railwaysData; }));
    level = Content::Current().Load<Template>("TestLevel")->Instantiate()->Get<StageGeneratorView>();
    game.test.log.clear();
  }

  // Empties the record too, so each check sees only what came since the last one.
  std::string Told() { return std::exchange(told, {}); }
  // The places of the tiles that are there.
  std::string Tiles() const {
    std::string places;
    for (const Ref<TileView>& tile : level->Owner().GetAllInChildren<TileView>()) {
      places += std::to_string(static_cast<int>(tile->Position().z)) + " ";
    }
    return places;
  }
  // From now on the test lets go of what is loaded.
  void LoadWithoutB() {
    // The gate stays set after this, so later loads wait for the test as well. B fails here, and a
    // later step towards it has to ask for it again.
    AssetLoader::Current().SetGate(gate);
    const Task<> loading = level->LoadLevel();
    while (!gate->Waiting().empty()) {
      // A copy, because answering a load changes the list that it is taken from.
      const std::string address = gate->Waiting().front();
      address == "B" ? gate->Fail(address) : gate->Release(address);
    }
    game.test.Await(loading);
    Told();
  }
  // The frames give loads that aren't held time to finish and tiles time to appear.
  void GoTo(float z) {
    level->ActualizeLevel({0, 0, z});
    game.test.Frames(4);
  }

  TestFolder folder;
  const TestFolder content;
  ProgressGame game;
  Ptr<HeldLoads> gate = New<HeldLoads>();
  std::string told;
  RailwaysData railways;
  Ref<StageGeneratorView> level;
};

TEST_F(LevelTest, TilesAreThereWhileTheyTouchTheWindow) {
  game.test.Await(level->LoadLevel());
  EXPECT_EQ(Tiles(), "25 ");
  EXPECT_EQ(Told(), "+0.");
  ASSERT_EQ(railways.Splines().size(), 1u) << "of all tiles, and the last record of a name counts";
  // The tile begins at 150 and its middle is 10 further on. It isn't on the stage yet: the track
  // covers tiles that are still to come.
  EXPECT_EQ(railways.Splines()[0].localToWorldMatrix.Point({}), Vector3(0, 0, 160));
  struct Case {
    float z;
    const char* tiles;
    const char* told;
  };
  // The second tile begins at 50, so it comes at 10 and not at 9.9. The first ends at 50 and stays
  // until the train is more than 40 past it, at 91. Back at 0, the second tile stays, as it begins
  // within 60, while the one that begins at 100 goes. Standing still tells nothing, not even a
  // dot.
  for (const Case& each : {Case{9.9f, "25 ", ""},
                           {10, "25 75 ", "+1."},
                           {10, "25 75 ", ""},
                           {90, "25 75 125 ", "+2."},
                           {91, "75 125 ", "."},
                           {135, "75 125 160 195 ", "+3+4."},
                           {0, "75 25 ", "+0."}}) {
    GoTo(each.z);
    EXPECT_EQ(Tiles(), each.tiles) << each.z;
    EXPECT_EQ(Told(), each.told) << each.z;
  }
  EXPECT_TRUE(game.test.log.empty());
}

TEST_F(LevelTest, ATileThatFailedIsTriedAgain) {
  LoadWithoutB();
  GoTo(10);
  EXPECT_TRUE(gate->Fail("B"));
  // The place is the same, but a load that has just failed isn't repeated until some time has gone
  // by.
  GoTo(10);
  EXPECT_TRUE(gate->Waiting().empty()) << "not at once";
  EXPECT_EQ(Told(), "");
  game.test.Seconds(1);
  GoTo(10);
  EXPECT_TRUE(gate->Release("B"));
  game.test.Frames(2);
  EXPECT_EQ(Told(), "+1.");
  // The window now reaches from 160 to 240. The tile at 125 was jumped over and never comes.
  GoTo(200);
  EXPECT_EQ(Tiles(), "160 195 ");
}

TEST_F(LevelTest, ALevelBeginsWithoutATileThatFailed) {
  AssetLoader::Current().SetGate(gate);
  const Task<> loading = level->LoadLevel();
  EXPECT_TRUE(gate->Fail("A"));
  while (!gate->Waiting().empty()) gate->Release(std::string(gate->Waiting().front()));
  game.test.Await(loading);
  // The track is complete even though the tile under the train is missing.
  EXPECT_FALSE(railways.Splines().empty());
  EXPECT_EQ(Tiles(), "");
  game.test.Seconds(1);
  GoTo(0);
  EXPECT_EQ(Tiles(), "25 ");
}

TEST_F(LevelTest, AStageGoesOnBehindATileThatDoesntExist) {
  // Changed before the level loads. The unknown name takes neither room nor an index: B still
  // stands at 75, and the listener still expects five tiles.
  auto& tiles = const_cast<GameConfigDTO*>(game.config)->level_design.stages[0].stagePools;
  tiles.insert(tiles.begin() + 1, "nowhere");
  game.test.Await(level->LoadLevel());
  GoTo(10);
  EXPECT_EQ(Tiles(), "25 75 ");
  EXPECT_TRUE(game.test.Logged("There is no tile nowhere", LogKind::Error));
}

TEST_F(LevelTest, WhatComesTooLateForItsLevelGoes) {
  LoadWithoutB();
  // Asks for B, which stays held at the gate while the level is loaded again.
  GoTo(10);
  const Task<> loading = level->LoadLevel();
  // This second call has to return while the first one is still waiting, and leaves a message
  // instead of loading twice.
  game.test.Await(level->LoadLevel());
  EXPECT_TRUE(game.test.Logged("Tiles are already loading"));
  while (!gate->Waiting().empty()) gate->Release(std::string(gate->Waiting().front()));
  game.test.Await(loading);
  game.test.Frames(2);
  // B was released too, but it was asked for by the level before, so it neither appears nor is
  // told.
  EXPECT_EQ(Tiles(), "25 ");
  EXPECT_EQ(Told(), "+0.");
}

TEST_F(LevelTest, ALevelMayGoWhileItIsLoading) {
  AssetLoader::Current().SetGate(gate);
  const Task<> loading = level->LoadLevel();
  // The level goes while its coroutine is still waiting for the gate. Its loads fail afterwards,
  // and the coroutine must still end without an exception and without announcing a track.
  Destroy(Ref(&level->Owner()));
  game.test.Frames();
  while (!gate->Waiting().empty()) gate->Fail(std::string(gate->Waiting().front()));
  EXPECT_NO_THROW(game.test.Await(loading));
  EXPECT_TRUE(railways.Splines().empty());
}

TEST_F(LevelTest, GroundIsBuiltWhereTheTrainIs) {
  const auto isGround = [](float x, float z) { return NearestGround({x, 0, z}, 0.3f).has_value(); };
  const auto manager = level->Get<NavMeshUpdateManager>();
  // Two digits for each tile, ground before wall, in the order of the tiles.
  const auto colliders = [&] {
    std::string text;
    for (const Ref<Collider>& collider : level->Owner().GetAllInChildren<Collider>())
      text += collider->IsEnabled() ? "1" : "0";
    return text;
  };
  game.test.Await(level->LoadLevel());
  EXPECT_TRUE(isGround(0, 20));
  EXPECT_FALSE(isGround(8, 20)) << "there is a wall, for walkers only";
  // The wall was on while the ground was built, or it would have left no gap, and is off again
  // now.
  EXPECT_EQ(colliders(), "10");
  GoTo(20);
  EXPECT_EQ(colliders(), "1000") << "far tiles have none";
  // The second tile begins exactly 30 ahead, which isn't near enough. One step further, at 21, it
  // is.
  game.test.Await(manager->TryRegenerate({0, 0, 20}));
  EXPECT_FALSE(isGround(0, 60));
  game.test.Await(manager->TryRegenerate({0, 0, 21}));
  EXPECT_EQ(colliders(), "1010");
  EXPECT_TRUE(isGround(0, 60));
  // The first tile ends 46 behind the train, beyond the 45, but no further tile is there yet to
  // build ground on.
  game.test.Await(manager->TryRegenerate({0, 0, 96}));
  EXPECT_EQ(colliders(), "1010") << "what lies behind waits for something ahead";
  // Brings the third tile, which begins at 100. The same call as before now builds its ground and
  // lets go of the first one's.
  GoTo(80);
  game.test.Await(manager->TryRegenerate({0, 0, 96}));
  EXPECT_EQ(colliders(), "001010");
}

TEST_F(LevelTest, ABackdropShowsTheTilesThatStandThere) {
  // Put there by hand, and not at 25 and 75 where a generated stage would have them, so the checks
  // show that tiles keep their places and are numbered in order.
  for (const float z : {30.0f, 80.0f}) {
    SceneObject& tile = *Content::Current().Load<Template>("A")->Instantiate(&level->Transform());
    tile.Transform().SetPosition({0, 0, z});
    tile.Add<SplineContainer>();
    tile.Add<RailwaySegment>();
  }
  game.test.Await(level->TryInitFakePreloadedLevelAsync());
  ASSERT_EQ(railways.Splines().size(), 2u);
  EXPECT_EQ(railways.Splines()[1].localToWorldMatrix.Point({}), Vector3(0, 0, 80));
  EXPECT_EQ(level->Owner().GetAllInChildren<TileView>()[1]->Index(), 1);
}

TEST_F(LevelTest, MistakesOfTilesAreTold) {
  std::string mistakes;
  const auto check = [&](DataAsset& asset) {
    ContentChecks::Current().Run(asset, [&](const std::string& message) { mistakes += message + "\n"; });
  };
  const auto tiles = New<TilesDataSO>();
  FromJsonOver(R"({"_tilesData": [{"_name": "tiles/Light", "_size": 49}, {"_name": "Gone"}]})", *tiles);
  check(*tiles);
  const auto config = New<GameConfigDTO>();
  FromJsonOver(R"({"level_design": {"stages": [{"stageId": "endless", "stagePools": ["Short", "A"]}]}})", *config);
  check(*config);
  // Only pieces of messages are looked for, so their order and further mistakes don't matter. Gone
  // has a record but no template, and the stage endless ends with A, a plain tile.
  for (const char* mistake :
       {"know tiles/Light ", "know tiles/Station ", "no tile Gone", "endless can't be won: A has"}) {
    EXPECT_NE(mistakes.find(mistake), std::string::npos) << mistake;
  }
}

}  // namespace
}  // namespace vantor
