#pragma once

#include "core/services/ServicesManager.h"
#include "progress/rewards/Reward.h"

namespace vantor {

class EventDispatcherService;

ENGINE_ENUM(IngameRewardSource, Way, Enemy);

// The player has picked up parts.
struct IngameTrainPartsPicked {};

// What a run through the actual stage pays. Each run has a new one. A run that goes on after a defeat ends more than
// once, and is paid once: for each part that was picked up, and for having been defeated.
class GameplayRewardController {
 public:
  GameplayRewardController();
  static int CalculateAmount(int baseReward, float percentage);  // rounded up

  int WayTrainParts() const { return _wayTrainParts; }      // that lie along the way
  int EnemyTrainParts() const { return _enemyTrainParts; }  // of which enemies drop a share
  int PickedTrainParts() const;
  void PickTrainParts(float amount, IngameRewardSource source);

  // What this end pays, for whoever gives it to the player.
  Reward GenerateVictoryReward();
  Reward GenerateDefeatReward();
  Reward GenerateLateReward() { return Pay(0); }            // for what was picked up since then
  const Reward& PaidReward() const { return _paidReward; }  // by all of them

 private:
  Reward Pay(int share, const Reward& others = Reward());

  engine::Ref<EventDispatcherService> _eventDispatcherService;
  int _completionTrainParts, _wayTrainParts, _enemyTrainParts, _defeatTrainParts;
  std::string _victoryRewardId;
  int _pickedWayTrainParts = 0, _pickedEnemyTrainParts = 0;
  int _paidTrainParts = 0;  // of those that were picked up
  Reward _paidReward;
};

}  // namespace vantor
