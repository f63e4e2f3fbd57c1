/*
 * Offers two debugging operations to the type system: one shows a random reward of three resources
 * per group without claiming it, the other claims the configured key rewards.
 */
#include "progress/rewards/RewardsConsoleCommands.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

void RewardsConsoleCommands::Describe(engine::TypeBuilder& type) {
  type.Class<RewardsConsoleCommands>()
      .Base<Component>()
      .Option("ExposeClass")
      .Operation("ShowFullReward", &RewardsConsoleCommands::ShowFullReward)
      .Option("ExposeMethod");
}

void RewardsConsoleCommands::ShowFullReward() { RewardHelper::CreateDebugReward(3).Show(); }

void RewardDebugButtonView::Describe(engine::TypeBuilder& type) {
  type.Class<RewardDebugButtonView>().Base<Component>().Operation("GiveKeys", &RewardDebugButtonView::GiveKeys);
}

void RewardDebugButtonView::GiveKeys() {
  const auto rewards = GetService<RewardService>();
  Reward keys;
  for (const char* id : {"key_uncommon_reward", "key_rare_reward", "key_epic_reward"}) {
    // An id that the configuration lacks is passed over. Merging first means that one ClaimAndShow
    // covers what was found.
    if (const auto reward = rewards->GetReward(id)) keys.Merge(*reward);
  }
  keys.ClaimAndShow();
}

}  // namespace vantor
