#pragma once

#include "engine/content/DataAsset.h"
#include "progress/rewards/Reward.h"

namespace vantor {

// How rewards are shown: the settings asset "RewardConfig".
class RewardConfigSO : public engine::DataAsset {
 public:
  struct GroupSettings {
    static void Describe(engine::TypeBuilder& type);
    RewardGroup group = RewardGroup::Invalid;
    engine::AssetReference background;  // behind the resources of the group
  };
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset.
  static engine::Ptr<RewardConfigSO> Instance();

  // The lowest is shown first. Groups that aren't listed come last.
  int GetPriority(RewardGroup group) const;
  const GroupSettings& GetSettings(RewardGroup group) const;

 private:
  std::vector<RewardGroup> _groupPriorities;
  std::vector<GroupSettings> _groupSettings;
  GroupSettings _defaultGroupSettings;
};

}  // namespace vantor
