/*
 * Runs the prompt service in a test game with its own settings document and three prompters, a, b
 * and c. The script says how many items each has and which ones the player agrees to, and the
 * prompters write down what they show. PromptedGame collects the analytics as text, so a case can
 * compare prompts, events, gold and closings at once. Other tests start a second game on the same
 * folder to see what outlasts a restart.
 */
#include "meta/prompts/EngagementPromptService.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "inventory/requirements/AbTestingService.h"
#include "inventory/requirements/Testing.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "meta/prompts/APromptController.h"

namespace vantor {
namespace {

using engine::Ptr;
using engine::Task;

// What the prompters of this test have, and what happens to it.
struct Script {
  // The current app holds the script, so tests create their game before they touch it.
  static Script& Current() { return engine::App::Current().Static<Script>(); }
  std::map<char, int> items;
  std::string done;  // those that players agree to
  std::string shown;
};

// Each letter makes a class of its own, which the registry can hold separately. The letter is also
// the prompter's id in the document.
template <char kName>
class Prompter : public APromptController<PromptItem> {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Prompter>(std::string("test.Prompter") + kName).template Base<IPromptController>();
  }
  std::string Type() const override { return {kName}; }

 protected:
  Task<Ptr<PromptItem>> GetNextTypedItemToShow() override {
    // Asking uses nothing up, only showing does. This matters because the service asks a picked
    // prompter twice in a round.
    co_return Script::Current().items[kName] > 0 ? engine::New<PromptItem>(Type()) : nullptr;
  }
  Task<bool> ShowTypedItem(Ptr<PromptItem> item) override {
    Script& script = Script::Current();
    --script.items[kName];
    script.shown += item->ItemId();
    co_return script.done.find(kName) != std::string::npos;
  }
};

// Some entries lead nowhere on purpose: no controller has the type x, and no set is called "gone".
// Only a has rewards, so the gold tells how often it was shown and refused.
constexpr const char* kDocument = R"({
  "requirements": {"requirements": [
    {"requirementId": "never", "requirementType": "static", "value": 0},
    {"requirementId": "runs", "requirementType": "game_count_since_last_prompt", "key": "total", "comparator": ">=", "value": 2},
    {"requirementId": "day", "requirementType": "calendar_time_since_last_prompt", "comparator": ">=",
     "duration": {"unit": "DAYS", "quantity": 1}},
    {"requirementId": "play", "requirementType": "playtime_since_last_prompt", "key": "total_playtime", "comparator": ">=",
     "duration": {"unit": "seconds", "quantity": 60}}]},
  "prompt": {
    "placements": [
      {"id": "chance", "promptsCap": 2, "optionalPromptersSetId": "some"},
      {"id": "all", "promptsCap": 2, "mandatoryPromptersSetId": "a", "optionalPromptersSetId": "some"},
      {"id": "stop", "promptsCap": 3, "mandatoryPromptersSetId": "stop", "optionalPromptersSetId": "some"},
      {"id": "gated", "promptsCap": 3, "mandatoryPromptersSetId": "a", "optionalPromptersSetId": "some",
       "optionalPromptsRequirementId": "never"},
      {"id": "wrong", "promptsCap": 2, "mandatoryPromptersSetId": "wrong", "optionalPromptersSetId": "gone"}],
    "prompterSets": [
      {"id": "a", "prompters": [{"id": "a"}]},
      {"id": "some", "prompters": [{"id": "a", "weight": 0}, {"id": "b", "weight": 1}, {"id": "c", "requirementId": "never"}]},
      {"id": "stop", "prompters": [{"id": "a", "stopAfter": true}, {"id": "b"}]},
      {"id": "wrong", "prompters": [{"id": "x"}, {"id": "b"}]}],
    "prompts": [{"id": "a", "showRewards": [{"resourceId": "gold", "quantity": 1}],
                 "ignoreRewards": [{"resourceId": "gold", "quantity": 10}, {"resourceId": "gold", "quantity": 100}]}]
  }})";

struct PromptedGame : RequirementsGame {
  explicit PromptedGame(const std::filesystem::path& folder)
      : RequirementsGame(folder, std::make_unique<engine::SteppedClock>(), kDocument) {
    // The prompters must be registered before the service starts, as it collects its controllers
    // then.
    engine::TypeRegistry::Current().Add<Prompter<'a'>, Prompter<'b'>, Prompter<'c'>>();
    // Keeps only the prompt events and two of their parameters, which gives texts such as
    // "prompt_start chance;prompt_end chance 2;".
    analytics->OnEvent.Add([this](const Ptr<UserEvent>& event) {
      if (!event->Key().starts_with("prompt")) return;
      events += event->Key();
      for (const auto& parameter : event->Parameters()) {
        if (parameter.key == "item_id" || parameter.key == "quantity") events += " " + parameter.value;
      }
      events += ";";
    });
    inventory = Serve<PlayerInventoryService>(test);
    Serve<AbTestingService>(test);
    prompts = Serve<EngagementPromptService>(test);
  }
  void Show(const char* placement) {
    test.Await(prompts->ShowPrompts(placement));
    test.Frames(2);
  }

  std::string events;
  engine::Ref<PlayerInventoryService> inventory;
  engine::Ref<EngagementPromptService> prompts;
};

struct EngagementPromptServiceTest : testing::Test {
  const engine::TestFolder folder;
};

TEST_F(EngagementPromptServiceTest, PlacementsShowCountAndPayWhatTheDocumentSays) {
  // In the first case c is barred by its requirement and a has weight 0, so b comes first. Then a
  // is the only one left and is drawn after all, which uses up the cap of 2 and pays 1 + 10 + 100
  // = 111. In the second case consent to b ends the set, which counts as the full 2. With three
  // items, a goes past the cap in its mandatory set, so the quantity is 3, the gold 333, and b
  // never gets a turn.
  const struct {
    const char* placement;
    std::map<char, int> items;
    const char* done;
    const char* shown;
    int quantity;
    int gold;
  } cases[] = {
      {"chance", {{'a', 5}, {'b', 1}, {'c', 1}}, "", "ba", 2, 111},
      {"chance", {{'a', 5}, {'b', 1}}, "b", "b", 2, 0},
      {"chance", {{'b', 1}}, "", "b", 1, 0},
      {"chance", {{'c', 1}}, "", "", 0, 0},
      {"all", {{'a', 1}, {'b', 5}}, "", "ab", 2, 111},
      {"all", {{'a', 3}, {'b', 5}}, "", "aaa", 3, 333},
      {"all", {{'a', 3}, {'b', 5}}, "a", "a", 2, 1},
      {"stop", {{'a', 9}, {'b', 5}}, "", "a", 3, 111},
      {"gated", {{'a', 1}, {'b', 5}}, "", "a", 1, 111},
      {"wrong", {{'b', 1}}, "", "b", 1, 0},
  };
  PromptedGame game(folder);
  game.Begin();
  int closings = 0;
  game.prompts->OnPromptsClosed.Add([&] { ++closings; });
  for (const auto& each : cases) {
    SCOPED_TRACE(fmt::format("{} {}", each.placement, each.shown));
    // The whole script is replaced, so that items left over from one case don't reach the next.
    Script::Current() = {.items = each.items, .done = each.done};
    game.inventory->SetQuantity("gold", 0);
    game.events.clear();
    closings = 0;
    game.Show(each.placement);
    EXPECT_EQ(Script::Current().shown, each.shown);
    EXPECT_EQ(game.events, fmt::format("prompt_start {0};prompt_end {0} {1};", each.placement, each.quantity));
    EXPECT_EQ(game.inventory->GetQuantity("gold"), each.gold);
    // Listeners hear once for a placement, however many prompts it showed, and not at all when it
    // showed none.
    EXPECT_EQ(closings, each.quantity > 0 ? 1 : 0);
  }
  // Both messages come from the last case, which still shows b although its neighbours in the
  // document are missing.
  EXPECT_TRUE(game.test.Logged("Cannot find prompt controller for prompter x in promptersSet wrong"));
  EXPECT_TRUE(game.test.Logged("Couldn't find optional prompter set with id gone"));
  game.Show("nowhere");
  EXPECT_TRUE(game.test.Logged("Placement not found with id nowhere"));
}

// The player refuses 1000 items in a mandatory set, which no cap ends. The service waits a frame
// after each round, so five frames pass and the placement is still running. Without that wait the
// loop would go through all the items at once.
TEST_F(EngagementPromptServiceTest, TheGameGoesOnWhateverComes) {
  PromptedGame game(folder);
  game.Begin();
  Script::Current().items['a'] = 1000;
  const Task<> placement = game.prompts->ShowPrompts("gated");
  game.test.Frames(5);
  EXPECT_FALSE(placement.IsCompleted());
}

TEST_F(EngagementPromptServiceTest, RequirementsCountSinceTheLastPrompts) {
  const auto valid = [](const PromptedGame& game) {
    return fmt::format("{}{}{}", game.IsValid("runs") ? "runs " : "", game.IsValid("day") ? "day " : "",
                       game.IsValid("play") ? "play" : "");
  };
  {
    // The block ends the first game before the second one opens the same folder.
    PromptedGame game(folder);
    game.Begin();
    game.counters->FinishGame(true);
    game.counters->FinishGame(false);
    game.test.Seconds(70);
    // Two finished games meet "runs" and 70 seconds meet the 60 of "play". "day" holds because no
    // prompt has been shown yet.
    EXPECT_EQ(valid(game), "runs day play");
    Script::Current().items['a'] = 1;
    game.Show("all");
    // The prompt starts all three counts afresh.
    EXPECT_EQ(valid(game), "");
    game.counters->FinishGame(true);
    game.counters->FinishGame(true);
    EXPECT_EQ(valid(game), "runs ");
    game.local->Save();
  }
  PromptedGame game(folder);
  game.Begin();
  // The two games finished before the restart no longer satisfy "runs", and the day since the
  // prompt still has to pass.
  EXPECT_EQ(valid(game), "");
  game.test.Seconds(70);
  EXPECT_EQ(valid(game), "play");
  game.Pass(std::chrono::hours(24));
  EXPECT_EQ(valid(game), "day play");
}

// The first start stores extreme values and the second finds what the first saved. A time far
// ahead blocks "day" until 24 hours have passed, while one far back satisfies it at once. The
// playtime needs both starts: 40 seconds are too few, but 40 + 30 = 70 reach the 60.
TEST_F(EngagementPromptServiceTest, RequirementsDontWaitForTimesThatWereStoredWrongly) {
  for (const int64_t wrong : {std::numeric_limits<int64_t>::max(), std::numeric_limits<int64_t>::min()}) {
    for (int start = 0; start < 2; ++start) {
      PromptedGame game(folder);
      if (start == 0) {
        // Written before Begin, so that the services start with these values.
        game.local->SetLong("EngagementPromptService.LastPromptTimestampMs", wrong);
        game.local->SetInt("EngagementPrompt.LastPromptTotalPlaytimeSeconds", std::numeric_limits<int>::max());
      }
      game.Begin();
      if (start == 1) game.Pass(std::chrono::hours(24));
      game.test.Seconds(start == 0 ? 40 : 30);
      EXPECT_EQ(game.IsValid("day"), start == 1 || wrong < 0);
      EXPECT_EQ(game.IsValid("play"), start == 1);
      game.local->Save();
    }
  }
}

// Begin is left out here. The prompter has an item, yet the controller only logs the call and
// offers nothing, so the placement ends without a prompt.
TEST_F(EngagementPromptServiceTest, NothingIsShownBeforeAllServicesHaveStarted) {
  PromptedGame game(folder);
  Script::Current().items['a'] = 1;
  game.Show("gated");
  EXPECT_EQ(Script::Current().shown, "");
  EXPECT_TRUE(game.test.Logged("Called GetItemsToShow on test.Prompter"));
}

}  // namespace
}  // namespace vantor
