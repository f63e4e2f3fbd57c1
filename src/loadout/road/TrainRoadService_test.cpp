/*
 * Runs the train road on a small configuration of three upgrades and four bonus records. Game
 * serves the needed services before the road itself and gathers the raised events as text, so a
 * test can compare both their content and their order. The first test follows upgrades through
 * payment, a free grant, a missing reward and too much progress; the second checks which entities
 * the bonuses reach and how they add up for equipment.
 */
#include "loadout/road/TrainRoadService.h"

#include <gtest/gtest.h>

#include "engine/system/Testing.h"
#include "entities/model/Testing.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {
namespace {

// Three steps, the last of them with a reward that isn't there.
constexpr const char* kDocument = R"({"economy": {
  "trainRoad": [{"id": "one", "cost": 100, "rewardId": "health"}, {"id": "two", "cost": 150, "rewardId": "both"},
                {"id": "three", "cost": 200, "rewardId": "nothing"}],
  "trainRoadResources": [
    {"id": "health", "baseValue": 5, "linkedParameter": "MAX_HEALTH", "entityTags": ["player", "boss"],
     "powerMultiplier": 0.5},
    {"id": "tea", "linkedParameter": "MAX_HEALTH", "entityTags": ["player", "nowhere"], "powerMultiplier": 9},
    {"id": "damage", "linkedParameter": "ATTACK", "entityTags": ["boss"], "powerMultiplier": 2},
    {"id": "speed", "linkedParameter": "MAX_SPEED", "entityTags": ["boss"]}],
  "rewards": [{"id": "health", "group": "TrainRoadResource", "parameter1": "health", "parameter2": "3"},
              {"id": "both", "group": "TrainRoadResource", "parameter1": "tea", "parameter2": "10"},
              {"id": "both", "group": "TrainRoadResource", "parameter1": "damage", "parameter2": "4"}]}})";

struct Game : ProgressGame {
  explicit Game(const std::filesystem::path& folder) : ProgressGame(folder, kDocument) {
    missions = Serve<TestMissions>(test);
    Serve<SimulationService>(test);
    entities = Serve<EntityService>(test);
    currencies = Serve<CurrencyService>(test);
    Serve<RewardService>(test);
    road = Serve<TrainRoadService>(test);
    // ReadBonuses refuses the speed record with this error. The log is emptied afterwards, so that
    // later checks don't find the message.
    EXPECT_TRUE(test.Logged("not MAX_SPEED"));
    test.log.clear();
    bus->AddListener<TrainRoadChanged>([this](const auto&) { told += "changed;"; });
    // Both listeners write to the same text, which shows that the analytics event comes before
    // TrainRoadChanged.
    bus->AddListener<AnalyticsElementUpgradedEvent>(
        [this](const auto& event) { told += engine::Format("{0} {1};", event.type, event.level); });
    missions->Take();
  }
  // Index, cost of the next step, and parts.
  std::string State() const {
    return engine::Format("{0} {1} {2}", road->GetCurrentUpgradeIndex(), road->GetCurrentUpgradeCost(),
                          currencies->Get(CurrencyKeys::trainParts));
  }

  engine::Ref<TestMissions> missions;
  engine::Ref<EntityService> entities;
  engine::Ref<CurrencyService> currencies;
  engine::Ref<TrainRoadService> road;
  std::string told;
};

struct TrainRoadServiceTest : testing::Test {
  engine::TestFolder folder;
};

TEST_F(TrainRoadServiceTest, StepsAreBoughtOneAfterAnother) {
  Game game(folder);
  // One part short of the first cost of 100, so the purchase must change nothing.
  game.currencies->Set(CurrencyKeys::trainParts, 99);
  game.road->BuyCurrentUpgrade();
  EXPECT_EQ(game.State(), "0 100 99");
  game.currencies->Set(CurrencyKeys::trainParts, 600);
  game.missions->Take();
  game.road->BuyCurrentUpgrade();
  // 600 less 100 leaves 500 parts, and the second step costs 150.
  EXPECT_EQ(game.State(), "1 150 500");
  // The exchange empties the text, so the check after the free upgrade sees only what that one
  // raised.
  EXPECT_EQ(std::exchange(game.told, {}), "both 1;changed;");
  EXPECT_TRUE(game.missions->Take().ends_with("UpgradeTrain 1 ;"));
  game.road->ApplyNextUpgrade();
  // The index goes up while the 500 parts stay, because this way doesn't pay.
  EXPECT_EQ(game.State(), "2 200 500");
  EXPECT_EQ(game.told, "changed;");
  const RewardGroup group = RewardGroup::TrainRoadResource;
  // Health is its base of 5 plus the 3 claimed; tea and damage have no base and both come from the
  // second step, whose reward has two rows.
  EXPECT_EQ(RewardHelper::PlayerStateToReward({&group, 1}).ToString(), "health=8, tea=10, damage=4");

  // A step without a reward costs nothing, and nobody gets past it.
  game.test.log.clear();
  game.road->BuyCurrentUpgrade();
  EXPECT_EQ(game.State(), "2 200 500");
  EXPECT_TRUE(game.test.Logged("there is no reward nothing"));
  game.test.log.clear();

  // Of a longer road that there was once.
  game.inventory->SetQuantity(ResourceKeys::trainRoadProgress, 9999);
  // The three costs add up to 450, so 9999 puts the index at its end, 3, where there is no cost
  // and no reward and buying does nothing.
  game.road->BuyCurrentUpgrade();
  EXPECT_EQ(game.State(), "3 0 500");
  EXPECT_FALSE(game.road->CanAffordCurrentUpgrade());
  EXPECT_TRUE(game.road->GetCurrentReward().IsEmpty());
}

TEST_F(TrainRoadServiceTest, BonusesReachEntitiesOfTheirTags) {
  Game game(folder);
  for (const auto& [id, count] : {std::pair("health", 3), {"tea", 10}, {"damage", 4}}) {
    // Claimed directly, so the bonuses grow while the progress along the road stays at 0.
    RewardHelper::Create(RewardGroup::TrainRoadResource, id, count)->Claim();
  }
  const auto numbers = [](EntityTagList tags) {
    const engine::Ref<engine::SceneObject> object = engine::SceneObject::CreateAsleep("Any");
    auto& view = object->Add<EntityView>();
    // The tags have to be set before the parameters are read, since RewardsFor matches bonuses by
    // them.
    view.SetEntityConfig(TestEntities::Config("Any", EEntityGroup::DEFAULT, std::move(tags)));
    object->Transform().SetParent(nullptr);
    return engine::Format("{0} {1}", view.Controller().GetParameterValue(EntityParameters::MAX_HEALTH),
                          view.Controller().GetParameterValue(EntityParameters::ATTACK));
  };
  EXPECT_EQ(numbers({}), "0 0");
  // Health brings 5 + 3 and tea 10, which makes 18; the attack bonus is for bosses only.
  EXPECT_EQ(numbers({EntityTags::player}), "18 0");
  // Tea doesn't list the boss tag, which leaves 8 health, and damage adds 4 attack. No bonus asks
  // for the flying tag.
  EXPECT_EQ(numbers({EntityTags::boss, EntityTags::flying}), "8 4");
  EXPECT_EQ(numbers({EntityTags::boss, EntityTags::player}), "18 4") << "each once";

  const EquipmentParameters parameters = game.road->StateToEquipmentParameters();
  EXPECT_EQ(parameters.GetValue(EquipmentParameterType::Health), 18);
  EXPECT_EQ(parameters.GetValue(EquipmentParameterType::Attack), 4);
  // 18 health times 0.5 and 4 attack times 2 make 9 + 8. Tea's multiplier of 9 stays out, though
  // its amount is part of the 18.
  EXPECT_EQ(parameters.GetValue(EquipmentParameterType::Power), 17);
}

}  // namespace
}  // namespace vantor
