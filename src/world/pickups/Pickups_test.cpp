/*
 * Plays pickups through with the real services: parts along the track, parts dropped by enemies,
 * upgrade suitcases and entities that come back. TestRun writes templates to a folder, serves a
 * small configuration and makes a train. A test then publishes the track, moves the train or ends
 * lives, and reads the result from the reward controller, the entity groups and the pause state.
 */
#include <gtest/gtest.h>

#include "assets/pools/ObjectPoolingManager.h"
#include "configuration/game/GameConfigService.h"
#include "configuration/remote/Testing.h"
#include "engine/base/Format.h"
#include "engine/system/Testing.h"
#include "entities/damage/Testing.h"
#include "entities/movement/EntityRailwayPickable.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "loadout/conditions/GameplayInitialConditionsService.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "loadout/upgrades/UpgradeService.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "ui/views/Testing.h"
#include "ui/views/Views.h"
#include "world/gameplay/GameplayService.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// The UpgradePopup template written in TestRun names this type by its registered name, so it has
// to be registered before that template is used. It adds nothing to its base; a test closes it
// with an int.
class LevelUpPopup : public ZelTweenAnimatedPopupPromptView<UpgradePopupConfig, int> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<LevelUpPopup>("Test.LevelUp").Base<IPopup>(); }
};

// A run along a straight track of 100 m, whose way and enemies have 20 parts each.
struct TestRun : TestUi {
  TestRun() {
    TypeRegistry::Current().Add<LevelUpPopup>();
    // Both kinds of reward spawner use this prefab in the tests. It needs the two components
    // together: one notices the train, the other pays the parts.
    Put("Bag", Entity("bag", "RESOURCE", R"({"type": "vantor.PoolableEntity"}, {"type": "vantor.EntityRailwayPickable"},
                                            {"type": "vantor.EntityReward", "_rewardSource": "Enemy"})"));
    Put("upgrade/UpgradePopup", R"({"name": "UpgradePopup", "rect": {}, "components": [{"type": "Test.LevelUp"},
      {"type": "Zelkor.UI.ZelTweenAnimationController",
       "ShowSequence": {"tweenDatas": [{"AnimationType": "Fade", "Duration": 0.1}]},
       "HideSequence": {"tweenDatas": [{"AnimationType": "Fade", "StartOffset": false, "To": [0, 0, 0], "Duration": 0.1}]}}]})");
    // The pool makes bags in advance, which is why their first life can be over before a test has
    // begun.
    std::ofstream(folder / "PoolServiceConfig.asset.json")
        << R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [{"prefab": "Bag", "preLoadAddressable": true}]})";
    Content::Current().Mount(folder);
    // Of the 100 base parts the way gets 10 percent and the enemies 20, so the tests share out 10
    // parts along the track and 20 among enemies.
    ServeDocument(*this, R"({"combat": {"common": {"stageWayRewardPercentage": 10, "stageEnemyRewardPercentage": 20}},
      "level_design": {"chapters": [{"id": "one"}], "stages": [{"stageId": "woods", "chapterId": "one",
      "baseTrainPartsReward": 100}]}})");
    bus = Serve<EventDispatcherService>(*this);
    Serve<PlayerInventoryService>(*this);
    Serve<GameConfigService>(*this);
    Serve<GameProgressionService>(*this);
    Serve<CurrencyService>(*this);
    Serve<RewardService>(*this);
    Serve<StagesService>(*this);
    Serve<LoadoutService>(*this);
    Serve<UpgradeService>(*this);
    Serve<GameplayInitialConditionsService>(*this);
    simulation = Serve<SimulationService>(*this);
    entities = Serve<EntityService>(*this);
    Serve<PlayerStateService>(*this);
    gameplay = Serve<GameplayService>(*this);
    Serve<ManagersLocatorService>(*this);
    // The pools have to be ready before a test asks for its first bag.
    Await(SceneObject::Create("Pools")->Add<ObjectPoolingManager>().InitializePools());
    SceneObject::Create("Railways")->Add<RailwaysController>();
    train = &Make("train", "PLAYER", "");
    entities->SetPlayerEntity(train);
    LogEverything();
    // Drops what the set-up has logged, so that a test finds only its own messages.
    log.clear();
  }

  void PublishTrack() {
    // Both points and their tangents lie on the z axis, so a place on the track equals its z: 30
    // along the way is at z 30.
    const Vector3 tangent{0, 0, 33}, end{0, 0, 100};
    bus->Raise(
        RailwaysUpdated{RailwaysData({{{}, {{{{}, -tangent, tangent, {}}, {end, -tangent, tangent, {}}}, false}}})});
  }
  // The train jumps there in one step. Bags passed over by the jump still count as reached, not
  // just those near its end.
  void DriveTo(float place) {
    train->SetParameter(P::CURRENT_POSITION, place);
    Frames();
  }
  void Put(const std::string& name, const std::string& text) {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / (name + ".template.json")) << text;
  }
  static std::string Entity(const std::string& id, const std::string& group, const std::string& components) {
    return TestFight::Authored(id, group, components);
  }
  // The number makes each template name unique while the config id stays as given. Two entities
  // made as "hero" thus have different templates but the same id, which the respawn test depends
  // on. The folder is mounted again after writing so that the new template can be loaded.
  EntityController& Make(const std::string& id, const std::string& group, const std::string& components) {
    const std::string name = id + std::to_string(++_made);
    Put(name, Entity(id, group, components));
    Content::Current().Mount(folder);
    return _templates.emplace_back(Content::Current().Load<Template>(name))
        ->Instantiate()
        ->Get<EntityView>()
        ->Controller();
  }
  // What lies around: "parts@distance".
  std::string Bags() {
    // Each entry ends with a blank, also the last, so the expected strings do too. Positions are
    // rounded to tenths to hide float noise.
    std::string text;
    for (EntityController& bag : entities->GetControllers(EEntityGroup::RESOURCE)) {
      text += Format("{0}@{1} ", bag.GetParameterValue(P::AMOUNT),
                     std::round(bag.GetParameterValue(P::CURRENT_POSITION) * 10) / 10);
    }
    return text;
  }
  int Picked() { return gameplay->GameplayRewardController().PickedTrainParts(); }
  // Raises the same event with which pickups end themselves, so an entity goes through its normal
  // reset.
  static void End(EntityController& entity) { entity.EventDispatcher()->Raise(DoResetEntityEvent{}); }

  const TestFolder folder;
  Ref<EventDispatcherService> bus;
  Ref<SimulationService> simulation;
  Ref<EntityService> entities;
  Ref<GameplayService> gameplay;
  EntityController* train = nullptr;

 private:
  int _made = 0;
  std::vector<Ptr<Template>> _templates;
};

// Between the offsets lie 90 m. 90 / 14.9 is 6.04, so there are 6 bags, 15 m apart, the first half
// a step in at 5 + 7.5 = 12.5. Their amounts add up to the 10 parts of the way.
TEST(PickupsTest, PartsOfTheWayLieInEvenDistances) {
  TestRun run;
  run.Make("spawner", "DEFAULT", R"({"type": "vantor.EntityWayRewardsSpawner", "_rewardPrefab": {"_prefab": "Bag"},
      "_startOffset": 5, "_endOffset": 5, "_distanceBetweenRewards": 14.9})");
  // The spawner has to exist by now: it acts on the event and does not look for a track that was
  // there before.
  run.PublishTrack();
  EXPECT_EQ(run.Bags(), "1@12.5 2@27.5 1@42.5 2@57.5 2@72.5 2@87.5 ");
  // Just short of the second bag at 27.5, so only the first, with 1 part, is picked.
  run.DriveTo(27.4f);
  EXPECT_EQ(run.Picked(), 1);
  // Passes the bags at 27.5, 42.5 and 57.5: 1 + 2 + 1 + 2 = 6.
  run.DriveTo(60);
  EXPECT_EQ(run.Picked(), 6);
  EXPECT_EQ(run.Bags(), "2@72.5 2@87.5 ");
}

TEST(PickupsTest, EnemiesDropPartsOnceInEachLife) {
  TestRun run;
  run.PublishTrack();
  const std::string drops = R"({"type": "vantor.EntityDeathRewardSpawner", "_rewardPrefab": {"_prefab": "Bag"},
      "_entitiesCountPer100Percent": 10, "_maxEntitiesCount": 3})";
  // Makes a rat with a chance and a percentage, lets it live for some frames, ends it and returns
  // what lies around. With 0 frames it dies in the simulation frame in which it was made.
  const auto kill = [&](float chance, float percentage, int frames) {
    EntityController& rat = run.Make("rat", "ENEMY", drops);
    // The rat stands 4 m beside the track, level with 30, so its bags are expected at 30.
    rat.Transforms().root->SetPosition({4, 0, 30});
    rat.SetParameter(P::REWARD_CHANCE, chance);
    rat.SetParameter(P::REWARD_PERCENTAGE, percentage);
    run.Frames(frames);
    TestRun::End(rat);
    return run.Bags();
  };
  EXPECT_EQ(kill(0, 25, 1), "");
  EXPECT_EQ(kill(100, 0, 1), "");
  EXPECT_EQ(kill(100, 25, 0), "") << "made in advance";
  // 25 percent of 20 parts are 5, and 25 percent of 10 bags are 2.5, rounded up to 3. Three bags
  // share 5 parts as 1, 2 and 2.
  EXPECT_EQ(kill(100, 25, 1), "1@30 2@30 2@30 ");
  run.DriveTo(30.1f);
  EXPECT_EQ(run.Picked(), 5);
  EXPECT_EQ(run.Bags(), "");
}

TEST(PickupsTest, ASuitcaseStopsTheRunUntilThePlayerHasChosen) {
  TestRun run;
  run.PublishTrack();
  // Returns a versioned handle, not a reference, so that the test can ask later whether this life
  // is over.
  const auto suitcase = [&](const char* box) {
    return VersionedEntityController(
        run.Make("suitcase", "UPGRADE",
                 R"({"type": "vantor.EntityRailwayPickable"}, {"type": "vantor.EntityUpgrade",
        "_upgrades": [{"type": "vantor.UpgradeBoxIdSO", "_configId": ")" +
                     std::string(box) + R"("}]})"));
  };
  // No upgrades belong to this box, so the pickup must leave the run and itself as they were.
  const auto empty = suitcase("nothing");
  run.DriveTo(1);
  EXPECT_TRUE(run.Logged("No upgrades available"));
  // The handler pauses before it looks for upgrades; the pause must be gone again when it finds
  // none.
  EXPECT_FALSE(run.simulation->IsPaused());
  EXPECT_TRUE(empty->Enabled());

  const auto full = suitcase("default");
  // The train need not move again: a suitcase made behind it is picked within these frames.
  run.Frames(2);
  EXPECT_TRUE(run.simulation->IsPaused());
  // The popup loads and fades in although the simulation stands still.
  run.Seconds(1);
  const auto popup = run.root->PopupsHolder()->Owner().GetInChildren<LevelUpPopup>();
  ASSERT_TRUE(popup);
  // The suitcase is used up only when the popup has closed, not when it opens.
  EXPECT_TRUE(full->Enabled());
  // Ends the wait in the upgrade's coroutine; the second after it leaves room for the 0.1 s fade.
  popup->Close(0);
  run.Seconds(1);
  EXPECT_FALSE(run.simulation->IsPaused());
  EXPECT_FALSE(full);
}

// Two entities with one id follow each other, with a third of another id between them to show that
// the saved values are found by id.
TEST(PickupsTest, ARevivedEntityGoesOnWhereItWas) {
  TestRun run;
  run.Put("Memory", TestRun::Entity("memory", "RESPAWN_DATA", ""));
  // Supplies the entity that holds the saved values; the tag added below is the one the spawning
  // data asks for.
  run.Make("spawner", "SPAWNER", R"({"type": "vantor.EntitySpawner", "_updateBehaviours":
      {"_updateBehaviours": [{"type": "vantor.NeverUpdateBehaviourSO"}]}, "_spawnableEntities": [{"Weight": 1,
      "_biomeEntity": {"type": "vantor.BiomeEntityContainer", "_defaultEntityPrefab": {"_prefab": "Memory"}}}]})")
      .Tags()
      .Add(EntityTags::respawn_data);
  const char* respawnable =
      R"({"type": "vantor.EntityRespawnable", "_parametersToIgnore": [{"_name": "CURRENT_HEALTH"}]})";
  EntityController& first = run.Make("hero", "DEFAULT", respawnable);
  first.SetParameter(P::CURRENT_POSITION, 42);
  first.SetParameter(P::CURRENT_HEALTH, -3);
  TestRun::End(first);
  // The data entity comes from a spawner, so it is given some frames to appear.
  run.Frames(2);
  EXPECT_FALSE(run.entities->GetControllers(EEntityGroup::RESPAWN_DATA).IsEmpty());
  // Another id finds nothing, and must not use up what is kept for the hero.
  EXPECT_EQ(run.Make("other", "DEFAULT", respawnable).GetParameterValue(P::CURRENT_POSITION), 0);
  EntityController& second = run.Make("hero", "DEFAULT", respawnable);
  EXPECT_EQ(second.GetParameterValue(P::CURRENT_POSITION), 42);
  // CURRENT_HEALTH is ignored, so the -3 of the first life does not come back.
  EXPECT_EQ(second.GetParameterValue(P::CURRENT_HEALTH), 0);
  // Taking over the values has also ended the entity that held them.
  EXPECT_TRUE(run.entities->GetControllers(EEntityGroup::RESPAWN_DATA).IsEmpty());
}

}  // namespace
}  // namespace vantor
