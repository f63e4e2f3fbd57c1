/*
 * Drives UpgradeService through whole games on a small config document and checks the levels,
 * unlocks, order, events, offers and entity parameters that come out. Game brings up the services
 * and records what they announce. The tests change state through the service, rewards or loadout
 * events, then read it back, mostly from the loadout progression. One test replays random steps
 * against Model, a second statement of the same rules. Steps within a test build on each other, so
 * moving one changes what the later ones expect.
 */
#include "loadout/upgrades/UpgradeService.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

#include "engine/system/Testing.h"
#include "entities/model/Testing.h"
#include "loadout/upgrades/AnalyticsElementEvents.h"
#include "loadout/upgrades/EntityUpgradeViews.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/Testing.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {
namespace {

// Two wagons at most, up to level 3; perks without a limit that matters.
constexpr const char* kDocument = R"({
  "combat": {
    "wagons": [{"id": "van"}, {"id": "tea"}, {"id": "lamp"}],
    "perks": [{"id": "oil"}, {"id": "spy"}, {"id": "hot"}, {"id": "cold", "hiddenLoadout": true}],
    "abilities": [], "weapons": [{"id": "gun"}],
    "loadouts": [{"id": "wagons", "maxCount": 2, "maxLevel": 3, "entityIds": ["van", "tea", "lamp"]},
                 {"id": "perks", "maxCount": 9, "maxLevel": 5, "entityIds": ["oil", "spy", "hot", "cold"]}],
    "upgradesConfig": [
      {"id": "wagon", "baseWeight": 10, "maxOptions": 3, "upgradesList": ["van", "tea", "lamp"]},
      {"id": "perk", "baseWeight": 10, "biasMultiplier": 0.5, "maxOptions": 2,
       "upgradesList": ["oil", "spy", "hot", "cold", "gun", "oil"]},
      {"id": "never", "baseWeight": 0, "maxOptions": 2, "upgradesList": ["oil"]}],
    "upgradeBoxes": [{"id": "all", "availableUpgrades": ["wagon", "perk", "never", "nowhere"]},
                     {"id": "never", "availableUpgrades": ["never"]}],
    "entityParameters": [{"entityId": "train", "parameters": [{"Parameter": "DAMAGE", "Value": 5},
                                                              {"Parameter": "MAX_HEALTH", "Value": 100}]}],
    "entityLevelUpgrades": [{"entityId": "van", "level": 2, "levelUpgrade": [
      {"Parameter": "DAMAGE", "Type": "ADD", "Value": 10}, {"Parameter": "DAMAGE", "Type": "MULTIPLY", "Value": 2},
      {"Parameter": "DAMAGE", "Type": "add", "Value": 1}, {"Parameter": "Damage", "Type": "ADD", "Value": 1}]}],
    "entityExponentialUpgrades": [
      {"upgradeId": "nib", "parameterId": "MAX_HEALTH", "linearGrowth": 1, "growthFactor": 2, "cyclesToMultiply": 5},
      {"upgradeId": "nib", "parameterId": "DAMAGE", "linearGrowth": 1, "growthFactor": 2, "cyclesToMultiply": 0}],
    "common": {"initialEntities": [{"Id": "van"}], "initialUnlockedEntities": ["tea", "oil", "spy"]}},
  "level_design": {"chapters": [{"id": "morning"}, {"id": "evening"}],
                   "stages": [{"stageId": "woods", "chapterId": "morning", "enemyLevel": 11},
                              {"stageId": "dunes", "chapterId": "evening"},
                              {"stageId": "heath", "chapterId": "evening"}]}})";

// In these tests an entry marked as starting unlocks its entity even at level 0, while an ordinary
// one lends levels and leaves the lock as it was.
LoadoutConfigDTO Lend(std::string id, int level, bool isStarting = false) {
  return {.entityId = std::move(id), .level = level, .isStartingLoadout = isStarting};
}

// The listeners capture this, so a Game has to stay where it was built; the tests hold it as a
// local or behind a unique_ptr.
struct Game : ProgressGame {
  explicit Game(const std::filesystem::path& folder, std::string document = kDocument)
      : ProgressGame(folder, std::move(document)) {
    saves = Serve<GameProgressionService>(test);
    Serve<CurrencyService>(test);
    Serve<RewardService>(test);
    stages = Serve<StagesService>(test);
    loadout = Serve<LoadoutService>(test);
    // Both listeners are in place before UpgradeService is served, so anything its start sets off
    // is recorded too.
    loadout->OnLoadoutChanged.Add(
        [this](ELoadoutMask mask) { rebuilt += std::to_string(static_cast<int>(mask)) + ";"; });
    bus->AddListener<AnalyticsElementUpgradedEvent>([this](const AnalyticsElementUpgradedEvent& event) {
      told += engine::Format("{0} {1} {2};", event.id, event.level, event.upgradesOffered.size());
    });
    upgrades = Serve<UpgradeService>(test);
    progression = saves->GetProgression<LoadoutProgression>();
  }
  void Equip(std::vector<LoadoutConfigDTO> loadouts) {
    bus->Raise(ImpactRecalculationRequested{.loadouts = std::move(loadouts)});
  }
  // The run's levels move to the chapter before the stage changes, so a stage change that ends the
  // chapter clears them with the rest.
  void Win() {
    upgrades->CommitIngameLevelsToChapter();
    stages->SetNextStage();
  }
  // What the player has, in his order: "van 1, tea 2".
  std::string Owned() const {
    std::vector<LoadoutItem> items;
    for (const auto& [id, item] : progression->Items()) {
      if (item.Exists()) items.push_back(item);
    }
    // The sort keeps no order among equals, so steps compared through this text need items with
    // distinct orders.
    std::ranges::sort(items, {}, &LoadoutItem::order);
    std::string text;
    for (const LoadoutItem& item : items) {
      text += (text.empty() ? "" : ", ") + item.id + " " + std::to_string(item.Level());
    }
    return text;
  }

  engine::Ref<GameProgressionService> saves;
  engine::Ref<StagesService> stages;
  engine::Ref<LoadoutService> loadout;
  engine::Ref<UpgradeService> upgrades;
  engine::Ref<LoadoutProgression> progression;
  std::string rebuilt, told;
};

struct UpgradeServiceTest : testing::Test {
  // The folder outlives the games of a test, so a second Game on it starts from what the first one
  // saved.
  engine::TestFolder folder;
};

TEST_F(UpgradeServiceTest, LevelsAndOrderThroughARunAndItsEnds) {
  using enum EUpgradeType;
  auto game = std::make_unique<Game>(folder);
  struct Case {
    const char* what;
    std::function<void()> step;
    // Levels in this text are sums over all sources: in the equipment row spy has 2 from the run
    // and 1 lent, which makes 3, and the two entries for cold add up to 3 + 1 = 4.
    const char* owned;
  };
  // The rows run in order on one player. The lambdas refer to the pointer and not to the object,
  // so rows after a restart reach the new Game. A restart saves, resets the pointer and only then
  // builds the next Game; without the reset the new one would be built while the old one is still
  // alive.
  const Case cases[] = {
      {"a new player", [] {}, "van 1"},
      {"a reward", [&] { RewardHelper::Create(RewardGroup::Wagon, "lamp", 2)->Claim(); }, "van 1, lamp 2"},
      {"choices in a run",
       [&] {
         // Oil comes in behind lamp, van goes from 1 to 2, and adding 0 changes nothing. None of
         // it is committed, so the restart in the next row falls back to van 1, lamp 2.
         game->upgrades->AddEntityLevel("oil", 1, RoguelikeIngame, {"oil", "spy"});
         game->upgrades->AddEntityLevel("van", 1, RoguelikeIngame);
         game->upgrades->AddEntityLevel("van", 0, RoguelikeIngame);
       },
       "van 2, lamp 2, oil 1"},
      {"a kill and a new start",
       [&] { game->saves->gameProgression->SaveProgressions(), game.reset(), game = std::make_unique<Game>(folder); },
       "van 1, lamp 2"},
      {"another run", [&] { game->upgrades->AddEntityLevel("spy", 2, RoguelikeIngame); }, "van 1, lamp 2, spy 2"},
      {"equipment", [&] { game->Equip({Lend("gun", 1), Lend("spy", 1), Lend("cold", 3), Lend("cold", 1)}); },
       "van 1, lamp 2, spy 3, gun 1, cold 4"},
      {"his own order", [&] { game->loadout->ChangeOrder("gun", 0, true); }, "gun 1, van 1, lamp 2, spy 3, cold 4"},
      {"other equipment keeps it", [&] { game->Equip({Lend("oil", 1), Lend("gun", 2)}); },
       "gun 2, van 1, lamp 2, spy 2, oil 1"},
      {"no equipment", [&] { game->Equip({}); }, "van 1, lamp 2, spy 2"},
      {"a defeat", [&] { game->upgrades->ResetRoguelikeLevels(); }, "van 1, lamp 2"},
      {"a victory that ends the chapter",
       [&] {
         // The chapter morning has the single stage woods, so this victory leads into evening and
         // the oil just committed goes with the old chapter.
         game->upgrades->AddEntityLevel("oil", 1, RoguelikeIngame);
         game->Win();
       },
       "van 1, lamp 2"},
      {"a victory on the way",
       [&] {
         // This time the step is from dunes to heath, both in evening, so the committed oil stays
         // and also survives the restart that follows.
         game->upgrades->AddEntityLevel("oil", 1, RoguelikeIngame);
         game->Win();
       },
       "van 1, lamp 2, oil 1"},
      {"and its next start",
       [&] { game->saves->gameProgression->SaveProgressions(), game.reset(), game = std::make_unique<Game>(folder); },
       "van 1, lamp 2, oil 1"},
      {"anew", [&] { game->upgrades->ResetToInitialState(); }, "van 1"},
  };
  for (const Case& each : cases) {
    each.step();
    EXPECT_EQ(game->Owned(), each.owned) << each.what;
  }
  // The reset took lamp's levels but not its unlocking, although lamp isn't among the initially
  // unlocked entities.
  EXPECT_TRUE(game->progression->GetItem("lamp").unlocked);
}

TEST_F(UpgradeServiceTest, EachChangeTellsWhoHasToKnow) {
  Game game(folder);
  int changes = 0;
  std::string unlocked;
  game.bus->AddListener<LoadoutUpgradesChangedEvent>([&](const LoadoutUpgradesChangedEvent&) { ++changes; });
  game.bus->AddListener<AnalyticsElementUnlockedEvent>(
      [&](const AnalyticsElementUnlockedEvent& event) { unlocked += event.id; });
  // A persistent level raises the change event but no analytics; a level gained in a run raises
  // both. The van starts at 1, so two additions make it 3, and two ids were offered, hence "van 3
  // 2;".
  game.upgrades->AddEntityLevel("van", 1, EUpgradeType::Persistent);
  EXPECT_EQ(game.told, "");
  game.upgrades->AddEntityLevel("van", 1, EUpgradeType::RoguelikeIngame, {"van", "tea"});
  EXPECT_EQ(game.told, "van 3 2;");
  EXPECT_EQ(changes, 2);
  game.Equip({Lend("gun", 1), Lend("cold", 0, true)});
  EXPECT_EQ(unlocked, "cold");
  EXPECT_FALSE(game.progression->GetItem("gun").unlocked);
  game.Equip({});
  EXPECT_EQ(game.rebuilt, "16;12;16;8;") << "what was taken off has to go, too";

  EXPECT_TRUE(game.upgrades->GetEntityLevel("van").IsMax());
  // The van is at its maxLevel of 3 already; adding the largest int must neither wrap around nor
  // read as more than 3. The gun belongs to no loadout, so no limit cuts its 7.
  game.upgrades->AddEntityLevel("van", std::numeric_limits<int>::max(), EUpgradeType::Persistent);
  EXPECT_EQ(game.upgrades->GetEntityLevel("van").current, 3);
  game.upgrades->AddEntityLevel("gun", 7, EUpgradeType::Persistent);
  EXPECT_EQ(game.upgrades->GetEntityLevel("gun").current, 7);
  EXPECT_EQ(game.upgrades->StateToReward(RewardGroup::Wagon).ToString(), "van: 3");
}

// The rules once more, as plainly as they can be said.
struct Model {
  // The levels are persistent, equipment, chapter and run, in the order in which the random test
  // lines up the fields of LoadoutItem. No maxLevel is applied, so the sums may grow past the
  // document's limits.
  struct Item {
    std::array<int, 4> levels{};
    bool unlocked = false;
    int order = 0;
    int Level() const { return levels[0] + levels[1] + levels[2] + levels[3]; }
  };
  // Level changes go through here because the order depends on crossing zero: an item that drops
  // to 0 gets -1, one that rises from 0 goes to the end. With maxOrder 2 a newly gained item gets
  // 3, while more levels for an owned one leave its order alone.
  template <class Change>
  void Set(const std::string& id, Change change) {
    Item& item = items[id];
    const int before = item.Level();
    change(item);
    if (item.Level() == 0 && before != 0) item.order = -1;
    if (item.Level() > 0 && before == 0) item.order = ++maxOrder;
  }
  template <class Change>
  void SetAll(Change change) {
    for (auto& [id, item] : items) Set(id, change);
  }
  // The highest order is taken before the run levels are cleared, so an item that lives on run
  // levels alone still counts: if it holds the highest order, 5, it drops to -1, but the next new
  // item gets 6.
  void Start() {
    maxOrder = 0;
    for (auto& [id, item] : items) maxOrder = std::max(maxOrder, item.order);
    Set("van", [](Item& item) { item.levels[0] = std::max(item.levels[0], 1), item.unlocked = true; });
    for (const char* id : {"tea", "oil", "spy"}) Set(id, [](Item& item) { item.unlocked = true; });
    SetAll([](Item& item) { item.levels[3] = 0; });
  }
  std::map<std::string, Item> items;
  int maxOrder = 0;
};

TEST_F(UpgradeServiceTest, ALongRandomGameFollowsTheRules) {
  constexpr int kSteps = 4'000;
  const std::vector<std::string> ids = {"van", "tea", "lamp", "oil", "spy", "hot", "cold", "gun"};
  Game game(folder);
  Model model;
  model.Start();
  // The fixed seed gives the same game on each run. The plain remainder keeps the draws equal
  // across standard libraries, which a distribution object wouldn't promise. An added draw shifts
  // all later steps.
  std::mt19937 random(17);
  const auto draw = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  for (int step = 0; step < kSteps; ++step) {
    const std::string& id = ids[static_cast<size_t>(draw(8))];
    // Kinds 8 to 11 have no case of their own, so four of twelve draws add run levels. The level
    // is 0 to 3, which brings in zero as an edge case.
    const int kind = draw(12), level = draw(4);
    switch (kind) {
      case 0: {  // a save and a new start
        // Here the same Game goes on: its progression is written out and read back, and the
        // service is initialised again, which has to clear the run levels just as Model::Start
        // does.
        const std::string saved = game.progression->GetSerializedData();
        game.progression->LoadData(saved);
        game.upgrades->ResetService();
        game.test.Await(game.upgrades->AsyncInit());
        model.Start();
        break;
      }
      case 1:  // a victory, which may end the chapter
        game.Win();
        // Moving levels from the run to the chapter keeps the sum, so no item changes its order.
        model.SetAll([](Model::Item& item) { item.levels[2] += std::exchange(item.levels[3], 0); });
        if (game.stages->GetCurrentChapterIndex(EStageVisibility::Actual) == 1) {
          // Going back to the first chapter lets a later victory cross the chapter's end again.
          game.stages->SetCurrentChapter(0);
          model.SetAll([](Model::Item& item) { item.levels[2] = item.levels[3] = 0; });
        }
        break;
      case 2:  // a defeat
        game.upgrades->ResetRoguelikeLevels();
        model.SetAll([](Model::Item& item) { item.levels[2] = item.levels[3] = 0; });
        break;
      case 3: {  // other equipment
        const std::string& other = ids[static_cast<size_t>(draw(8))];
        game.Equip({Lend(id, level), Lend(other, 1, true)});
        // Gear that isn't in the request loses its lent levels first, then id and other are set in
        // list order, so two newly gained items get their orders in that sequence. If both draws
        // hit the same id, its entries add up: 2 and 1 make 3.
        for (const std::string& each : ids) {
          if (each != id && each != other) model.Set(each, [](Model::Item& item) { item.levels[1] = 0; });
        }
        model.Set(id, [&](Model::Item& item) { item.levels[1] = id == other ? level + 1 : level; });
        if (id != other) model.Set(other, [](Model::Item& item) { item.levels[1] = 1; });
        model.items[other].unlocked = true;
        break;
      }
      case 4:
        game.loadout->ChangeOrder(id, level, false);
        // Items without levels can't be moved. For the others level serves as the new order, and
        // maxOrder only rises, so items gained later still go to the end.
        if (model.items[id].Level() == 0) break;
        model.items[id].order = level;
        model.maxOrder = std::max(model.maxOrder, level);
        break;
      case 5:
        game.upgrades->ResetEntityLevels(id);
        model.Set(id, [](Model::Item& item) { item.levels = {}; });
        break;
      case 6:
        RewardHelper::Create(RewardGroup::EntityUnlock, id)->Claim();
        model.Set(id, [](Model::Item& item) { item.unlocked = true; });
        break;
      case 7:
        RewardHelper::Create(RewardGroup::Perk, id, level)->Claim();
        // Rewards go to the persistent levels and unlock the item; an amount of 0 still gives one
        // level.
        model.Set(id, [&](Model::Item& item) { item.levels[0] += std::max(level, 1), item.unlocked = true; });
        break;
      default:
        game.upgrades->AddEntityLevel(id, level, EUpgradeType::RoguelikeIngame);
        // Adding 0 levels must not even unlock the item.
        if (level > 0) model.Set(id, [&](Model::Item& item) { item.levels[3] += level, item.unlocked = true; });
    }
    for (const std::string& each : ids) {
      const LoadoutItem item = game.progression->GetItem(each);
      const Model::Item& right = model.items[each];
      const std::array levels{item.persistentLevel, item.equipmentLevel, item.roguelikeChapterLevel,
                              item.roguelikeIngameLevel};
      // The order counts only while the item has levels. ASSERT stops at the first difference,
      // before later steps pile up on it.
      ASSERT_TRUE(levels == right.levels && item.unlocked == right.unlocked &&
                  (right.Level() == 0 || item.order == right.order))
          << each << " after step " << step << " of kind " << kind;
    }
  }
}

TEST_F(UpgradeServiceTest, OffersHoldWhatCanStillGrow) {
  Game game(folder);
  const auto counter = engine::New<UpdgradePickerTimesShownCounter>();
  // Returns all that a group can still offer, sorted since the draw is random. Each call gets a
  // new counter so earlier calls can't sway it, and asks for 9, more than a group here holds. No
  // group gives an empty text.
  const auto offers = [&](const char* upgrades) {
    std::string text;
    const std::string id = upgrades;
    const UpgradePicker picker =
        game.upgrades->GetUpgradePickerFromUpgradeIds(engine::New<UpdgradePickerTimesShownCounter>(), {&id, 1});
    if (const UpgradePickerGroup* group = picker.GetRandomGroup()) {
      auto all = group->GetRandomEntities(9);
      std::ranges::sort(all);
      for (const std::string& each : all) text += each + " ";
    }
    return text;
  };
  EXPECT_EQ(offers("wagon"), "tea van ") << "lamp isn't unlocked";
  game.upgrades->UnlockAll();
  EXPECT_EQ(offers("wagon"), "lamp tea van ");
  // The van and tea now fill maxCount 2, so lamp drops out while both owned wagons can still grow.
  // The van then reaches 1 + 2 = 3, its maxLevel, and drops out too; tea follows the same way.
  game.upgrades->AddEntityLevel("tea", 1, EUpgradeType::RoguelikeIngame);
  EXPECT_EQ(offers("wagon"), "tea van ") << "two wagons are the most";
  game.upgrades->AddEntityLevel("van", 2, EUpgradeType::RoguelikeIngame);
  EXPECT_EQ(offers("wagon"), "tea ");
  game.upgrades->AddEntityLevel("tea", 2, EUpgradeType::RoguelikeIngame);
  EXPECT_EQ(offers("wagon"), "");
  // Four come back although the group's maxOptions is 2, as the count passed in decides. Oil is
  // listed twice but offered once, and hiddenLoadout doesn't keep cold out.
  EXPECT_EQ(offers("perk"), "cold hot oil spy ") << "the gun has no limits, so it is never offered";
  EXPECT_TRUE(game.test.Logged("Loadout config not found for upgrade: gun"));

  // An unknown box gives no picker; a known box whose only group has weight 0 gives a picker
  // without a group.
  EXPECT_FALSE(game.upgrades->GetUpgradePickerFromBoxId(counter, "nowhere"));
  EXPECT_EQ(game.upgrades->GetUpgradePickerFromBoxId(counter, "never")->GetRandomGroup(), nullptr);
  EXPECT_FALSE(game.upgrades->HasAvailableUpgrades({}));
  const auto picker = game.upgrades->GetUpgradePickerFromBoxId(counter, "all");
  // Only perk can come out of this box: the wagons are full, "never" has weight 0 and "nowhere"
  // names no upgrade.
  for (int i = 0; i < 100; ++i) ASSERT_EQ(picker->GetRandomGroup()->Config().id, "perk");
  EXPECT_FLOAT_EQ(picker->GetRandomGroup()->Weight(), 10 + 0.5f * 6 * 5);
}

TEST_F(UpgradeServiceTest, RerollsBringWhatWasShownLeast) {
  Game game(folder);
  game.upgrades->UnlockAll();
  const auto counter = engine::New<UpdgradePickerTimesShownCounter>();
  const std::string perks = "perk";
  const UpgradePicker picker = game.upgrades->GetUpgradePickerFromUpgradeIds(counter, {&perks, 1});
  const UpgradePickerGroup& group = *picker.GetRandomGroup();
  EXPECT_TRUE(picker.IsRerollAvailable());
  using Offer = std::set<std::string>;
  const auto draw = [&](int count) {
    const auto ids = group.GetRandomEntities(count);
    const Offer offer(ids.begin(), ids.end());
    EXPECT_EQ(offer.size(), ids.size());
    return offer;
  };
  // Four perks can be offered, so two draws of 2 show each once. With the counts even, the third
  // draw avoids the last offer and returns to the first pair. The empty draw changes nothing, and
  // the second pair, shown less by then, comes next.
  const Offer first = draw(2), second = draw(2);
  for (const std::string& id : first) EXPECT_FALSE(second.contains(id));
  EXPECT_EQ(draw(2), first);
  EXPECT_EQ(draw(0), Offer());
  EXPECT_EQ(draw(2), second);
  EXPECT_TRUE(picker.IsRerollAvailable());
  EXPECT_EQ(draw(9).size(), 4u);
  EXPECT_EQ(draw(9).size(), 4u) << "all of them were in the last offer";
  EXPECT_FALSE(picker.IsRerollAvailable()) << "nobody pays for the same cards";

  // Low levels come more often: 1 for level 0 against 0.25 for level 2.
  game.upgrades->AddEntityLevel("oil", 2, EUpgradeType::Persistent);
  int high = 0;
  for (int i = 0; i < 3000; ++i) {
    // A new counter for each draw keeps earlier showings out of the odds.
    const auto fresh = engine::New<UpdgradePickerTimesShownCounter>();
    const UpgradePicker next = game.upgrades->GetUpgradePickerFromUpgradeIds(fresh, {&perks, 1});
    high += next.GetRandomGroup()->GetRandomEntities(1)[0] == "oil";
  }
  // Three perks at weight 1 and oil at 0.25 sum to 3.25, so oil should come about 231 times in
  // 3000. The tolerance of 60 is roughly four standard deviations.
  EXPECT_NEAR(high, 3000 * 0.25 / 3.25, 60);
}

TEST_F(UpgradeServiceTest, LevelsChangeParametersOfEntities) {
  Game game(folder);
  Serve<SimulationService>(game.test);
  Serve<EntityService>(game.test);
  const auto spawn = [](const char* id) -> EntityController& {
    // The object is created asleep so that its components, upgrade ids and config are in place
    // before it joins the scene; SetParent comes last, and the controller is read after it.
    const engine::Ref<engine::SceneObject> object = engine::SceneObject::CreateAsleep(id);
    const std::string upgrade = R"({"_upgradeId": ")" + std::string(id) + "\"}";
    engine::FromJsonOver(upgrade, object->Add<EntityExponentialUpgradeView>());
    engine::FromJsonOver(upgrade, object->Add<EntityLevelUpgradeView>());
    engine::FromJsonOver(R"({"_baseUpgradeId": "train"})", *object->Get<EntityParameterInitializer>());
    auto& view = object->Add<EntityView>();
    view.SetEntityConfig(TestEntities::Config(id));
    object->Transform().SetParent(nullptr);
    return view.Controller();
  };
  // Only level 2 has an upgrade, so at level 1 the base 5 stays. At level 2 it is (5 + 10) * 2 =
  // 30; the entries spelled "add" and "Damage" contribute nothing.
  EXPECT_EQ(spawn("van").GetParameterValue(EntityParameters::DAMAGE), 5);
  game.upgrades->AddEntityLevel("van", 1, EUpgradeType::Persistent);
  EXPECT_EQ(spawn("van").GetParameterValue(EntityParameters::DAMAGE), 30);

  game.test.log.clear();
  EntityController& nib = spawn("nib");
  // The numbers fit ten steps of growth, one less than the enemyLevel 11 of woods: 100 * 2^(10 /
  // 5) + 10 = 410 for health and 5 + 10 = 15 for damage.
  EXPECT_EQ(nib.GetParameterValue(EntityParameters::MAX_HEALTH), 410);
  EXPECT_EQ(nib.GetParameterValue(EntityParameters::DAMAGE), 15) << "without cycles only the linear growth counts";
  spawn("nib");
  EXPECT_EQ(game.test.log.size(), 1u) << "told once";
}

}  // namespace
}  // namespace vantor
