/*
 * Checks with a small game that a player is drawn into a group, that the commands log the expected
 * lines, and that submitting an item moves the player to the group chosen in its dropdown.
 */
#include "devtools/liveops/LiveAbTestCommands.h"

#include <gtest/gtest.h>

#include "devtools/liveops/RequirementsCommand.h"
#include "engine/interface/Dropdown.h"
#include "engine/system/Testing.h"
#include "inventory/requirements/AbTestingService.h"
#include "inventory/requirements/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Group A has weight 0 and B has 3, so the draw can only give B.
constexpr const char* kDocument = R"({
  "requirements": {
    "requirements": [{"requirementId": "always", "requirementType": "static", "value": 1}],
    "requirementGroups": [{"groupId": "all", "subItems": ["always"]}]
  },
  "scheduler": {"abTests": [{"abTestId": "T", "abGroupId": "A", "weight": 0}, {"abTestId": "T", "abGroupId": "B", "weight": 3}]}
})";

TEST(LiveAbTestCommandsTest, PlayersMoveToTheChosenGroup) {
  // Declared outside the block, so the folder outlives the game that uses it.
  const TestFolder folder;
  {
    RequirementsGame game(folder, std::make_unique<SteppedClock>(), kDocument);
    const auto tests = Serve<AbTestingService>(game.test);
    game.Begin();
    LiveAbTestCommands::LogConfigs();
    EXPECT_TRUE(game.test.Logged("\"T\" : \"B\""));
    RequirementsCommand::TestAllRequirements();
    // The columns are 60 and 20 wide: "always" has 6 letters and 54 spaces, "static" 6 and 14.
    EXPECT_TRUE(game.test.Logged("always" + std::string(54, ' ') + "|static" + std::string(14, ' ') + "|True"));
    EXPECT_TRUE(game.test.Logged("all" + std::string(57, ' ') + "|Group" + std::string(15, ' ') + "|True"));

    const auto panel = Content::Current().Load<Template>("devtools/LiveAbTestSelector")->Instantiate();
    const auto item = panel->GetInChildren<LiveAbTestSelectorItem>();
    const auto groups = panel->GetInChildren<Dropdown>();
    EXPECT_EQ(groups->Value(), 1);
    groups->SetValue(0);
    // The item is submitted by itself, as the panel's Submit would also restart the game.
    item->Submit();
    EXPECT_EQ(tests->GetAbGroupId("T"), "A");
  }
}

}  // namespace
}  // namespace vantor
