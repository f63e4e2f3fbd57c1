/*
 * Works out what a run earns in train parts and hands it out in instalments. The constructor
 * derives fixed amounts from the base reward of the actual stage, and PickTrainParts raises one of
 * two counters while the run lasts. Each Generate method ends in Pay, which adds the parts picked
 * since the last payment to the share for that kind of end.
 */
#include "progress/chapters/GameplayRewardController.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "framework/events/EventDispatcherService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

GameplayRewardController::GameplayRewardController() {
  _eventDispatcherService = GetService<EventDispatcherService>();
  const CommonConfigDTO& shares = GetService<GameConfigService>()->GameConfig().combat.common;
  const StageConfigDTO& stage = GetService<StagesService>()->GetCurrentStageConfig(EStageVisibility::Actual);
  // The amounts are copied once, so moving to another stage later doesn't change this run. Each is
  // rounded up by itself, so together they may exceed the base.
  _completionTrainParts = CalculateAmount(stage.baseTrainPartsReward, shares.stageCompletionRewardPercentage);
  _wayTrainParts = CalculateAmount(stage.baseTrainPartsReward, shares.stageWayRewardPercentage);
  _enemyTrainParts = CalculateAmount(stage.baseTrainPartsReward, shares.stageEnemyRewardPercentage);
  _defeatTrainParts = CalculateAmount(stage.baseTrainPartsReward, shares.stageDefeatRewardPercentage);
  _victoryRewardId = stage.rewardId;
}

int GameplayRewardController::CalculateAmount(int baseReward, float percentage) {
  return CeilToInt(TakePercentage(static_cast<float>(baseReward), percentage));
}

int GameplayRewardController::PickedTrainParts() const {
  return AddSaturated(_pickedWayTrainParts, _pickedEnemyTrainParts);
}

void GameplayRewardController::PickTrainParts(float amount, IngameRewardSource source) {
  const int parts = CeilToInt(amount);
  // Zero and negative amounts are dropped, but 0.2 has been rounded up to 1 and counts.
  if (parts < 1) return;
  if (source == IngameRewardSource::Enemy) {
    _pickedEnemyTrainParts = AddSaturated(_pickedEnemyTrainParts, parts);
  } else if (_pickedWayTrainParts < _wayTrainParts) {
    // Parts from the way stop at their total: with 8 of 10 picked, 5 more make 10. Enemy parts
    // have no such limit.
    _pickedWayTrainParts = std::min(AddSaturated(_pickedWayTrainParts, parts), _wayTrainParts);
  } else {
    return;
  }
  _eventDispatcherService->Raise<IngameTrainPartsPicked>();
}

Reward GameplayRewardController::Pay(int share, const Reward& others) {
  // Pays the difference and moves the mark: with 30 picked and 20 paid it gives 10, and a call
  // right after gives 0.
  const int picked = PickedTrainParts() - std::exchange(_paidTrainParts, PickedTrainParts());
  Reward reward;
  reward.Add(RewardHelper::Currency(CurrencyKeys::trainParts, AddSaturated(share, picked))).Merge(others);
  _paidReward.Merge(reward);
  return reward;
}

Reward GameplayRewardController::GenerateVictoryReward() {
  const auto rewards = GetService<RewardService>();
  return Pay(_completionTrainParts, rewards->GetReward(_victoryRewardId).value_or(Reward()));
}

// The exchange empties the share, so a second defeat pays only newly picked parts.
Reward GameplayRewardController::GenerateDefeatReward() { return Pay(std::exchange(_defeatTrainParts, 0)); }

}  // namespace vantor
