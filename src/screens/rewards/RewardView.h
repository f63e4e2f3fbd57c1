#pragma once

#include "progress/rewards/Reward.h"
#include "screens/rewards/RewardResourceView.h"

namespace vantor {

// Shows all that is in a reward, the rarest thing first.
//
//   _rewardView->SetReward(reward);
class RewardView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void SetReward(const Reward& reward);
  // What has a replacement turns into it, one thing after another.
  engine::Task<> ShowReplacementSequence(engine::CancellationToken token);

 private:
  engine::Ref<engine::Transform> _container;  // its own object's when there is none
  engine::Ref<RewardResourceView> _resourceViewTemplate;
  std::vector<engine::Ref<RewardResourceView>> _resourceViews;
};

}  // namespace vantor
