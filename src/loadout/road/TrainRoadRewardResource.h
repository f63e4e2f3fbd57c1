/*
 * Declares the reward for an amount of a train road bonus, and the function that registers its
 * kind.
 */
#pragma once

#include "progress/rewards/Reward.h"

namespace vantor {

struct TrainRoadResourceConfigDTO;

// So much more of one of the train road's lasting bonuses.
class TrainRoadRewardResource : public ACountableRewardResource {
 public:
  TrainRoadRewardResource(const std::string& id, int count)
      : ACountableRewardResource({RewardGroup::TrainRoadResource, id}, count) {}

  int SubGroupPriority() const override;
  void Claim() override;
  RewardVisualData GetVisualData() const override;

 protected:
  // Makes a new reward of the same id, so this one keeps its count.
  engine::Ptr<ARewardResource> WithCount(int count) const override {
    return engine::New<TrainRoadRewardResource>(Id(), count);
  }

 private:
  const TrainRoadResourceConfigDTO* Config() const;
};

void RegisterTrainRoadRewards();

}  // namespace vantor
