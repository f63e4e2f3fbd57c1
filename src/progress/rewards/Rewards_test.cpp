/*
 * Tests currency balances, prices, the arithmetic of rewards and the rewards made from a
 * configuration. Each test builds a Game over its own folder, with a JSON document as the
 * configuration, and then compares printed texts, balances and log lines. Game gathers the
 * currency changes in a string, so a test that checks them has to empty it between steps.
 */
#include <gtest/gtest.h>

#include "engine/system/Testing.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {
namespace {

using engine::New;
using engine::Ptr;

// Something that can't be counted.
class Hat : public ARewardResource {
 public:
  // The size is also the priority within the group, so hats can be ordered among themselves. It is
  // printed as well, which shows which of two hats with the same id a reward has kept.
  Hat(std::string id, int size) : ARewardResource({RewardGroup::Perk, std::move(id)}), size(size) {}
  std::string ToString() const override { return Id() + ": " + std::to_string(size); }
  int SubGroupPriority() const override { return size; }
  void Claim() override { ++claims; }
  const int size;
  int claims = 0;
};

Ptr<ARewardResource> Gems(int count) { return RewardHelper::Currency(CurrencyKeys::gems, count); }
Ptr<ARewardResource> Parts(int count) { return RewardHelper::Currency(CurrencyKeys::trainParts, count); }

struct Game : ProgressGame {
  explicit Game(const std::filesystem::path& folder, std::string document = "{}")
      : ProgressGame(folder, std::move(document)) {
    missions = Serve<TestMissions>(test);
    // Listens before CurrencyService is served, so that no change from it is missed.
    bus->AddListener<CurrencyChanged>([this](const CurrencyChanged& change) {
      changes += engine::Format("{0} {1};", change.currency.id, change.count);
    });
    currencies = Serve<CurrencyService>(test);
    // Comes after CurrencyService, which RewardService names as a dependency.
    rewards = Serve<RewardService>(test);
  }
  engine::Ref<TestMissions> missions;
  engine::Ref<CurrencyService> currencies;
  engine::Ref<RewardService> rewards;
  std::string changes;
};

struct RewardsTest : testing::Test {
  engine::TestFolder folder;
};

TEST_F(RewardsTest, BalancesFollowTheInventoryAndMissionsHearOfTheServicesOwnChanges) {
  Game game(folder);
  CurrencyService& currencies = *game.currencies;
  const CurrencyKey gems = CurrencyKeys::gems;
  constexpr int kMost = std::numeric_limits<int>::max();
  struct Case {
    const char* what;
    std::function<bool()> step;
    bool answer;
    int balance;
    std::string changes, missions;
  };
  // The steps build on each other, so their order counts: each starts from the balance that the
  // one before it left. A price in two currencies takes nothing when one of them is short. A
  // change made through the inventory itself reaches the listeners but not the missions. The last
  // step starts at 8 and stops at the largest int, so the missions hear of 2147483647 - 8 =
  // 2147483639.
  const Case cases[] = {
      {"add", [&] { return currencies.Add(gems, 30), true; }, true, 30, "gems 30;", "EarnCurrency 30 gems;"},
      {"add none", [&] { return currencies.Add(gems, -5), true; }, true, 30, "", ""},
      {"too dear", [&] { return currencies.TrySpend(gems, 31); }, false, 30, "", ""},
      {"negative price", [&] { return currencies.TrySpend(gems, -1); }, true, 30, "", ""},
      {"one of two",
       [&] { return currencies.TrySpend(CurrencyPrice(gems, 10) + CurrencyPrice(CurrencyKeys::trainParts, 1)); }, false,
       30, "", ""},
      {"all", [&] { return currencies.TrySpend(gems, 30); }, true, 0, "gems 0;", "SpendCurrency 30 gems;"},
      {"shop", [&] { return game.inventory->AddQuantity("currency.gems", 8) == 8; }, true, 8, "gems 8;", ""},
      {"to the end", [&] { return currencies.Add(gems, kMost), true; }, true, kMost, "gems 2147483647;",
       "EarnCurrency 2147483639 gems;"},
  };
  for (const Case& each : cases) {
    EXPECT_EQ(each.step(), each.answer) << each.what;
    EXPECT_EQ(currencies.Get(gems), each.balance) << each.what;
    EXPECT_EQ(game.inventory->GetQuantity("currency.gems"), each.balance) << each.what;
    // Taking the text out leaves an empty one for the next case.
    EXPECT_EQ(std::exchange(game.changes, {}), each.changes) << each.what;
    EXPECT_EQ(game.missions->Take(), each.missions) << each.what;
  }
  // A listener of the inventory gives more within the change, and nothing is lost.
  currencies.Set(gems, 0);
  // Drops what setting the balance to 0 has just reported.
  game.changes.clear();
  const auto subscription =
      game.inventory->RegisterToItemChange("currency.gems", [&](const InventoryTransactionData& change) {
        if (change.Quantity <= 0) return;
        game.inventory->AddQuantity("currency.trainParts", 1);
        currencies.Add(CurrencyKeys::trainParts, 1);
      });
  currencies.Add(gems, 2);
  // The listener runs inside the change of the gems, before that is reported. So the part from the
  // inventory and the one from the service are told first, and the gems last.
  EXPECT_EQ(game.changes, "trainParts 1;trainParts 2;gems 2;");
}

TEST_F(RewardsTest, PricesAreSums) {
  Game game(folder);
  CurrencyPrice price(CurrencyKeys::trainParts, 2);
  price.Add(CurrencyKeys::gems, 5);
  // Adding 0 makes no entry, as the text below shows.
  price.Add(CurrencyKeys::keyChestRare, 0);
  EXPECT_EQ(price.ToString(), "Price: {trainParts: 2, gems: 5}");
  // Of 5 gems 3 are there, so 2 are lacking; of the parts there are none, so both are.
  EXPECT_EQ(CurrencyPrice::GetLack({CurrencyKeys::gems, 3}, price).ToString(), "Price: {trainParts: 2, gems: 2}");
  // The sum starts with gems, yet the parts come first: the keys are sorted, not left in the order
  // of adding.
  EXPECT_EQ((CurrencyPrice(CurrencyKeys::gems, 1) + price).GetSortedKeys(),
            (std::vector{CurrencyKeys::trainParts, CurrencyKeys::gems}));
  // Setting a count to 0 takes the currency out of the price.
  price.Set(CurrencyKeys::gems, 0);
  EXPECT_FALSE(price.Contains(CurrencyKeys::gems));
  EXPECT_TRUE(CurrencyPrice::IsEnough({}, {}));
  EXPECT_EQ(CurrencyPrice().ToString(), "Price: {}");
}

TEST_F(RewardsTest, MergingAndScalingLeaveTheSourcesAlone) {
  Game game(folder);
  const auto hat = New<Hat>("hat", 1);
  const Ptr<ARewardResource> gems = Gems(50);
  Reward reward;
  // Counts of one currency add up, 50 + 25 = 75, while a second hat with the same id is dropped. A
  // count of 0 and a null pointer leave no trace.
  reward.Add(gems).Add(hat).Add(Gems(25)).Add(New<Hat>("hat", 3)).Add(Parts(0)).Add(nullptr);
  EXPECT_EQ(reward.ToString(), "gems=75, hat: 1");
  // The sum lives in a resource of the reward's own; the one handed in keeps its count.
  EXPECT_EQ(gems->Count(), 50);
  struct Case {
    Reward result;
    const char* text;
  };
  // Fractions come out rounded up: 75 * 1.5 = 112.5 gives 113, and 3 * 0.1 = 0.3 still gives 1.
  // Scaling by 0 removes the gems but leaves the hat, which has no count. Results beyond the range
  // of int stop at its end. The last case shows that none of this changed the reward itself.
  const Case cases[] = {
      {reward * 1.5f, "gems=113, hat: 1"},
      {Reward().Add(Parts(3)) * 0.1f, "trainParts=1"},
      {0 * reward, "hat: 1"},
      {Reward().Add(Gems(2'000'000'000)) * 3, "gems=2147483647"},
      {Reward().Add(Gems(2'000'000'000)).Add(Gems(2'000'000'000)), "gems=2147483647"},
      {reward + Reward().Add(Parts(4)), "gems=75, hat: 1, trainParts=4"},
      {reward, "gems=75, hat: 1"},
  };
  for (const Case& each : cases) EXPECT_EQ(each.result.ToString(), each.text);
  // Source and target are the same object here, so merging must cope with reading from what it is
  // changing.
  reward.Merge(reward);
  EXPECT_EQ(reward.ToString(), "gems=150, hat: 1");

  reward.Claim();
  EXPECT_EQ(game.inventory->GetQuantity("currency.gems"), 150);
  // The very hat that was added is claimed, not a copy of it.
  EXPECT_EQ(hat->claims, 1);
  std::string shown;
  RewardHelper::SetPopup([&](const Reward& what) { shown += what.ToString() + ";"; });
  // Split makes a reward of each resource, so the popup is called twice.
  for (const Reward& each : reward.Split()) each.Show();
  EXPECT_EQ(shown, "gems=150;hat: 1;");
  reward.RemoveGroup(RewardGroup::Currency);
  EXPECT_EQ(reward.ToString(), "hat: 1");
}

TEST_F(RewardsTest, TheFirstBoxStaysAndTheRarestThingComesFirst) {
  Game game(folder);
  RewardBox bag, chest;
  bag.closedBoxSprite = bag.openedBoxSprite = "bag";
  chest.closedBoxSprite = chest.openedBoxSprite = "chest";
  // The bag is the first box and stays, the chest is told in the log, and a reward without a box
  // changes nothing.
  Reward reward = Reward().Merge(Reward(bag)).Merge(Reward(chest)).Merge(Reward());
  EXPECT_EQ(reward.Box(), bag);
  EXPECT_TRUE(game.test.Logged("Merging reward boxes with different boxes: RewardBox(bag/bag) and"));
  // One sprite of the two is not enough for a box.
  bag.openedBoxSprite = "";
  EXPECT_FALSE(Reward(bag).HasBox());

  // Added in nearly the reverse of the expected order, so that sorting has work to do. The hats
  // come before the currencies by group, and the one of size 1 before that of size 2.
  reward.Add(Gems(1)).Add(Parts(1)).Add(New<Hat>("wide", 2)).Add(New<Hat>("small", 1));
  std::string order;
  for (const auto& resource : reward.GetSortedResources()) order += resource->Id() + " ";
  EXPECT_EQ(order, "small wide trainParts gems ");
  // The main resource is the first of the sorted ones, and an empty reward has none.
  EXPECT_EQ(reward.GetMainResource()->Id(), "small");
  EXPECT_FALSE(Reward().GetMainResource());
}

TEST_F(RewardsTest, ConfiguredRewardsHaveFixedLinesAndOneOfEachRandomGroup) {
  // The rows of "odd" fail one after the other: an unknown group, the Invalid group, a number
  // without a group, and a group that nothing gives. The last one is good and must survive them.
  // The rows of "gift" are split by one of "odd" and must still come together.
  Game game(folder, R"({"economy": {
    "rewardBoxes": [{"rewardId": "gift", "closedBoxIconId": "a", "openedBoxIconId": "b"}],
    "rewards": [
      {"id": "gift", "group": "Currency", "parameter1": "gems", "parameter2": "50"},
      {"id": "odd", "group": "Perks", "parameter1": "x"},
      {"id": "gift", "group": "Currency", "parameter1": "gems", "parameter2": "25"},
      {"id": "gift", "group": "Currency", "parameter1": "a", "parameter2": "1", "randomizationGroup": "g", "weight": 1},
      {"id": "gift", "group": "Currency", "parameter1": "b", "parameter2": "1", "randomizationGroup": "g", "weight": 3},
      {"id": "gift", "group": "Currency", "parameter1": "c", "parameter2": "1", "randomizationGroup": "g", "weight": 0},
      {"id": "odd", "group": "Invalid"},
      {"id": "odd", "group": "4242", "parameter1": "x"},
      {"id": "odd", "group": "Equipment", "parameter1": "x"},
      {"id": "odd", "group": "Currency", "parameter1": "gems", "parameter2": "1"}]}})");
  EXPECT_TRUE(game.test.Logged("Reward group Perks not found"));
  EXPECT_TRUE(game.test.Logged("Reward group 4242 not found"));
  EXPECT_TRUE(game.test.Logged("Parsing reward resource odd failed"));
  EXPECT_TRUE(game.test.Logged("nothing gives yet: Equipment"));
  EXPECT_EQ(game.rewards->GetReward("odd")->ToString(), "gems=1");
  EXPECT_FALSE(game.rewards->GetReward("none"));
  int seconds = 0;
  for (int i = 0; i < 4000; ++i) {
    const Reward gift = *game.rewards->GetReward("gift");
    const bool isSecond = gift.Has({RewardGroup::Currency, "b"});
    // The fixed lines give 50 + 25 = 75 each time. One of a and b joins them; c has weight 0 and
    // must not turn up.
    ASSERT_EQ(gift.ToString(), isSecond ? "gems=75, b=1, RewardBox(a/b)" : "gems=75, a=1, RewardBox(a/b)");
    seconds += isSecond;
  }
  // With weights 1 and 3, b is expected in 4000 * 3 / 4 = 3000 draws. The standard deviation is
  // about 27, so a margin of 150 hardly ever fails by chance.
  EXPECT_NEAR(seconds, 3000, 150);
}

TEST_F(RewardsTest, ARowWhoseAmountIsNoNumberIsLeftOut) {
  Game game(folder, R"({"economy": {"rewards": [
    {"id": "gift", "group": "Currency", "parameter1": "gems", "parameter2": "many"},
    {"id": "gift", "group": "Currency", "parameter1": "gems", "parameter2": "2"}]}})");
  EXPECT_TRUE(game.test.Logged("A row of the reward gift is left out", engine::LogKind::Error));
  // The good row of the same reward is still there.
  EXPECT_EQ(game.rewards->GetReward("gift")->ToString(), "gems=2");
}

TEST_F(RewardsTest, ACurrencyThatTheSettingsForgetKeepsItsBalance) {
  {
    // This game ends with the block, so the next one can know the balance just from what was saved
    // in the folder.
    Game game(folder);
    game.currencies->Set(CurrencyKeys::gems, 1000);
    game.local->Save();
  }
  // The gems are missing from the listed currencies, and their 1000 must still be there to add 5
  // to.
  Game game(folder, R"({"economy": {"currencies": [{"id": "trainParts"}]}})");
  game.currencies->Add(CurrencyKeys::gems, 5);
  EXPECT_EQ(game.inventory->GetQuantity("currency.gems"), 1005);
}

}  // namespace
}  // namespace vantor
