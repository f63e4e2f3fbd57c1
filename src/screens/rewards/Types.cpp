/*
 * Adds the reward and currency views to the current type registry and hands RewardHelper the
 * function that opens the rewards popup for one reward, so the helper reaches the popup through
 * that function.
 */
#include "core/services/GetService.h"
#include "engine/types/Type.h"
#include "progress/rewards/RewardHelper.h"
#include "screens/rewards/CurrencyPlate.h"
#include "screens/rewards/CurrencyPriceView.h"
#include "screens/rewards/RewardView.h"
#include "screens/rewards/RewardsPopupView.h"
#include "ui/views/UIService.h"

namespace vantor {

void RegisterScreensRewardsTypes() {
  engine::TypeRegistry::Current()
      .Add<RewardView, RewardResourceView, ARewardResourceViewPlugin, RewardCountUpPlugin, RewardOwnedPlugin,
           RewardGroupsPlugin, RewardNoveltyPlugin, RewardRarityPlugin, RewardsPopupView, RewardPopupStep,
           RewardPopupStepBoxContent, RewardPopupStepResourceContent, RewardPopupStepSummaryContent, CurrencyPlate,
           CurrencyDebugButton, CurrencyPriceView, CurrencyPriceItemView>();
  // UIService is looked up at each call and not here, so it needn't exist yet while types are
  // being registered.
  RewardHelper::SetPopup(
      [](const Reward& reward) { GetService<UIService>()->EnqueuePopup(engine::New<RewardsPopupConfig>(reward)); });
}

}  // namespace vantor
