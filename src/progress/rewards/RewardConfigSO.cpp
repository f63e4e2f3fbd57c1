/*
 * Answers, from a settings asset, in which order groups of rewards are shown and what lies behind
 * them. A group's priority is its index in the list, so moving an entry changes the order. Neither
 * lookup fails for an unlisted group: one gives INT_MAX, the other the default settings.
 */
#include "progress/rewards/RewardConfigSO.h"

#include <climits>

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void RewardConfigSO::GroupSettings::Describe(engine::TypeBuilder& type) {
  type.Class<GroupSettings>().Field("group", &GroupSettings::group).Field("background", &GroupSettings::background);
}

void RewardConfigSO::Describe(engine::TypeBuilder& type) {
  type.Class<RewardConfigSO>()
      .Base<DataAsset>()
      .Field("_groupPriorities", &RewardConfigSO::_groupPriorities)
      .Field("_groupSettings", &RewardConfigSO::_groupSettings)
      .Field("_defaultGroupSettings", &RewardConfigSO::_defaultGroupSettings);
}

engine::Ptr<RewardConfigSO> RewardConfigSO::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<RewardConfigSO>("", "RewardConfig");
}

int RewardConfigSO::GetPriority(RewardGroup group) const {
  // Goes from the back, so the last entry of a repeated group counts: in {Perk, Currency, Perk},
  // Perk has 2. The test precedes the decrement, so an empty list is skipped.
  for (size_t i = _groupPriorities.size(); i-- > 0;) {
    if (_groupPriorities[i] == group) return static_cast<int>(i);
  }
  return INT_MAX;
}

const RewardConfigSO::GroupSettings& RewardConfigSO::GetSettings(RewardGroup group) const {
  for (size_t i = _groupSettings.size(); i-- > 0;) {
    if (_groupSettings[i].group == group) return _groupSettings[i];
  }
  return _defaultGroupSettings;
}

}  // namespace vantor
