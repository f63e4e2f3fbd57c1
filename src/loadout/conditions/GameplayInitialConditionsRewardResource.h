/*
 * Declares a countable reward in the InitialCondition group, made of a configuration id and a
 * count, and the function that registers its kind.
 */
#pragma once

#include "progress/rewards/Reward.h"

namespace vantor {

struct GameplayInitialConditionsConfigDTO;

// Every run starts with so many more of something.
class GameplayInitialConditionsRewardResource : public ACountableRewardResource {
 public:
  GameplayInitialConditionsRewardResource(const std::string& id, int count)
      : ACountableRewardResource({RewardGroup::InitialCondition, id}, count) {}

  int SubGroupPriority() const override;
  void Claim() override;
  RewardVisualData GetVisualData() const override;

 protected:
  // Leaves this reward as it is and makes another with the same id.
  engine::Ptr<ARewardResource> WithCount(int count) const override {
    return engine::New<GameplayInitialConditionsRewardResource>(Id(), count);
  }

 private:
  // Null when no row has this id, so each caller must check.
  const GameplayInitialConditionsConfigDTO* Config() const;
};

void RegisterInitialConditionRewards();

}  // namespace vantor
