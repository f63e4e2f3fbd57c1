/*
 * Adds the services, settings and components of the rewards to the current type registry, then has
 * the currency rewards registered by their own function.
 */
#include "engine/types/Type.h"
#include "progress/rewards/CurrencyRewardResource.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardService.h"
#include "progress/rewards/RewardsConsoleCommands.h"

namespace vantor {

void RegisterProgressRewardsTypes() {
  engine::TypeRegistry::Current()
      .Add<CurrencyService, RewardService, RewardConfigSO, RewardsConsoleCommands, RewardDebugButtonView>();
  RegisterCurrencyRewards();
}

}  // namespace vantor
