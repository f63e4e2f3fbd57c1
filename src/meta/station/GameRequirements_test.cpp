/*
 * Drives both controllers through a requirements game with four requirements from a JSON text.
 * Each validity change is written down as a name with a plus or minus, so the order of changes is
 * checked along with their content.
 */
#include "meta/station/GameRequirements.h"

#include <gtest/gtest.h>

#include "engine/system/Testing.h"
#include "framework/events/EventDispatcherService.h"
#include "inventory/requirements/Testing.h"

namespace vantor {
namespace {

constexpr const char* kDocument = R"({"requirements": {"requirements": [
  {"requirementId": "atHome", "requirementType": "context", "comparator": "=", "value": 2},
  {"requirementId": "afterRun", "requirementType": "context", "comparator": ">=", "value": 3},
  {"requirementId": "some", "requirementType": "energy", "comparator": ">=", "value": 3},
  {"requirementId": "full", "requirementType": "energy", "comparator": "=", "value": 10}]}})";

TEST(GameRequirementsTest, FollowTheContextAndTheEnergy) {
  // Stands outside the inner block so that the folder outlives the game that uses it.
  const engine::TestFolder folder;
  {
    RequirementsGame game(folder, std::make_unique<engine::SteppedClock>(), kDocument);
    const auto context = Serve<GameContextService>(game.test);
    const auto bus = Serve<EventDispatcherService>(game.test);
    std::string told;
    const auto listen = [&](const char* id) {
      return game.requirements->RegisterToValidityChange(
          id, [&](const std::string& name, const RequirementValidity& v) { told += name + (v.IsValid ? "+ " : "- "); });
    };
    const engine::Subscription listening[] = {listen("atHome"), listen("afterRun"), listen("some"), listen("full")};
    game.Begin();
    const auto take = [&] { return std::exchange(told, {}); };
    EXPECT_TRUE(game.IsValid("atHome"));
    EXPECT_FALSE(game.IsValid("some"));
    // Throws away what was told during the start, so that the next check sees just the context
    // switch.
    take();
    context->SetContext(EGameContext::DEFEAT);
    EXPECT_EQ(take(), "atHome- afterRun+ ");
    // 2 meets neither energy requirement, 3 meets "some", and 10 meets "full" while "some" stays
    // valid, so two changes are told.
    for (const int amount : {2, 3, 10}) bus->Raise(EnergyUpdatedEvent{amount});
    EXPECT_EQ(take(), "some+ full+ ");
    // Without the reset, energy 0 and the return to META would turn all four requirements around.
    game.requirements->ResetService();
    bus->Raise(EnergyUpdatedEvent{0});
    context->SetContext(EGameContext::META);
    EXPECT_EQ(take(), "");
  }
}

}  // namespace
}  // namespace vantor
