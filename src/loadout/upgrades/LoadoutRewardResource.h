#pragma once

#include "progress/rewards/Reward.h"

namespace vantor {

struct ILoadoutConfig;

// A perk, an ability or a wagon, at a level that the player keeps.
class LoadoutRewardResource : public ARewardResource {
 public:
  LoadoutRewardResource(RewardGroup group, const std::string& id, int level);

  int Level() const { return _level; }
  std::string ToString() const override;  // "teaCar: 2"
  int SubGroupPriority() const override;
  void Claim() override;
  RewardVisualData GetVisualData() const override;

 private:
  const int _level;
};

// From now on a perk, an ability or a wagon may be offered to the player.
class EntityUnlockRewardResource : public ARewardResource {
 public:
  explicit EntityUnlockRewardResource(const std::string& entityId);

  std::string ToString() const override { return "Unlock:" + Id(); }
  int SubGroupPriority() const override;
  void Claim() override;
  RewardVisualData GetVisualData() const override;

 private:
  // What it unlocks; none, after a word to the log, when there is no such thing.
  engine::Ptr<ARewardResource> FindUnlocked() const;
};

void RegisterLoadoutRewards();

}  // namespace vantor
