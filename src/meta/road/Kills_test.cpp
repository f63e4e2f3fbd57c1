/*
 * Checks that a purchase on the road is kept whole or not at all when the process is killed. An
 * undisturbed run first records the player's state after each number of upgrades. Then processes
 * that buy without pause are killed at random moments, and each time the reopened game must match
 * the recorded state for its upgrade index. Progress stays in the folder between kills, so the
 * next process goes on from there.
 */
#include <gtest/gtest.h>

#include <iostream>

#include "engine/base/Random.h"
#include "engine/system/Testing.h"
#include "framework/storage/KilledProcess.h"
#include "framework/storage/SavedTogether.h"
#include "loadout/equipment/Testing.h"
#include "loadout/items/LoadoutProgression.h"

namespace vantor {
namespace {

// Has to pay for the whole road: states are recorded by the number of Buy calls but looked up by
// upgrade index, and a purchase that failed would put the two out of step.
constexpr int kParts = 100'000;

struct Game : EquipmentGame {
  explicit Game(const std::filesystem::path& folder) : EquipmentGame(folder) {
    // A reopened folder keeps what it has; giving the parts again would hide what was paid.
    if (inventory->GetQuantity("begun") != 0) return;
    // Covers both writes below. If "begun" were kept without the parts, the folder would never get
    // them.
    const SavedTogether save;
    inventory->SetQuantity("begun", 1);
    currencies->Set(CurrencyKeys::trainParts, kParts);
  }
  void Buy() const {
    road->BuyCurrentUpgrade();
    equipment->RequestImpactRecalculation();
  }
  // All that the road gives, and what was paid for it.
  std::string State() const {
    constexpr RewardGroup kGroups[] = {RewardGroup::Currency, RewardGroup::InitialCondition,
                                       RewardGroup::TrainRoadResource};
    std::string state = RewardHelper::PlayerStateToReward(kGroups).ToString();
    for (const char* slot : {"melee", "utility", "escort"}) {
      if (equipment->GetSlot(slot)->IsUnlocked()) state += engine::Format(", {0}", slot);
    }
    for (const char* id : {"fullSteam", "bigGame", "coldFeet", "tipJar", "spyglass"}) {
      if (saves->GetProgression<LoadoutProgression>()->GetItem(id).unlocked) state += engine::Format(", {0}", id);
    }
    return state + engine::Format(", {0} items", equipment->GetItems().size());
  }
};

// More of them with KILLS=500 in the environment.
TEST(RoadTest, WhatIsPaidIsWhatThePlayerHasAfterAKillAtAnyMoment) {
  const int kills = engine::Asked("KILLS", 12);
  const engine::TestFolder folder;
  std::vector<std::string> states;  // after so many steps
  {
    const Game game(folder / "undisturbed");
    // Runs up to and including the total, as the finished road has a state too: 3 upgrades give 4
    // states, with indices 0 to 3.
    for (int i = 0; i <= game.road->GetTotalUpgradeCount(); ++i) {
      states.push_back(game.State());
      game.Buy();
    }
  }
  engine::Random random(5);
  int device = 0, stepsBefore = 0, steps = 0;
  for (int done = 0; done < kills; ++done) {
    const std::filesystem::path data = folder / std::to_string(device);
    KilledProcess process([&](const KilledProcess::Report& report) {
      Game game(data);
      // Has no way out of its own; the kill ends it.
      for (;; game.test.Frames()) {
        report(game.road->GetCurrentUpgradeIndex());
        game.Buy();
      }
    });
    ASSERT_GE(process.Kill(random.Range(0, 6'000)), 0);
    const Game game(data);
    const int index = game.road->GetCurrentUpgradeIndex();
    ASSERT_EQ(game.State(), states[static_cast<size_t>(index)]) << "after kill " << done;
    // Counts over all folders: if the first road ended at 40 and the second stands at 7, steps is
    // 47.
    steps = stepsBefore + index;
    if (index < game.road->GetTotalUpgradeCount()) continue;
    stepsBefore = steps;
    ++device;
  }
  // Without a single purchase every comparison would be with states[0] and prove nothing.
  EXPECT_GT(steps, 0);
  std::cout << steps << " steps\n";
}

}  // namespace
}  // namespace vantor
