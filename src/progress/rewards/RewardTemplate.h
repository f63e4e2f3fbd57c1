#pragma once

#include "progress/rewards/RewardHelper.h"

namespace vantor {

// All that a configured reward can give: fixed resources, and of each random group one that is drawn by weight.
class RewardTemplate {
 public:
  explicit RewardTemplate(const RewardBoxesConfigDTO* box);
  // None for what isn't a group.
  static std::optional<RewardGroup> FindGroup(const std::string& text);
  // Says in the log what is wrong with a line, and skips it. Throws FormatError for a count that isn't a number.
  void AddRow(const RewardsConfigDTO& row);
  Reward Generate() const;

 private:
  struct WeightedReward {
    RewardResourceTemplate resourceTemplate;
    float weight;
  };
  struct RandomGroup {
    std::string name;
    std::vector<WeightedReward> rewards;
  };

  RewardBox _rewardBox;
  std::vector<RewardResourceTemplate> _nonRandomRewards;
  std::vector<RandomGroup> _randomGroups;  // in the order of their first lines
};

}  // namespace vantor
