/*
 * Sorts the rows of a reward into fixed resources and weighted random groups, from which Generate
 * builds a new Reward. AddRow lets a row into either list once it has parsed, so a parse that
 * throws leaves the template unchanged.
 */
#include "progress/rewards/RewardTemplate.h"

#include <algorithm>

#include "configuration/game/EconomyConfigDTO.h"
#include "core/log/ZelLog.h"
#include "core/values/RandomHelper.h"

namespace vantor {

RewardTemplate::RewardTemplate(const RewardBoxesConfigDTO* box) : _rewardBox(box ? RewardBox(*box) : RewardBox()) {}

std::optional<RewardGroup> RewardTemplate::FindGroup(const std::string& text) {
  const auto group = engine::ParseEnum<RewardGroup>(text);  // which takes any number
  // "4242" parses as a number but belongs to no group, so it ends as none.
  return group && engine::EnumOf<RewardGroup>().Find(static_cast<int64_t>(*group)) != nullptr ? group : std::nullopt;
}

void RewardTemplate::AddRow(const RewardsConfigDTO& row) {
  const auto group = FindGroup(row.group);
  if (!group) return ZelLog::Error("Reward group " + row.group + " not found");
  const RewardKind* kind = RewardHelper::FindKind(*group);
  if (kind == nullptr && *group != RewardGroup::Invalid) return;  // the service tells which groups nobody gives
  RewardResourceTemplate resource = kind != nullptr ? kind->parse(row) : nullptr;
  if (!resource) return ZelLog::Error("Parsing reward resource " + row.id + " failed");

  if (row.randomizationGroup.empty()) {
    _nonRandomRewards.push_back(std::move(resource));
  } else if (row.weight > 0) {
    // Rows without a weight above 0 don't get here, so a group is made along with its first entry
    // and has something to draw when Generate comes to it.
    auto random = std::ranges::find(_randomGroups, row.randomizationGroup, &RandomGroup::name);
    if (random == _randomGroups.end()) random = _randomGroups.insert(random, {row.randomizationGroup, {}});
    random->rewards.push_back({std::move(resource), row.weight});
  }
}

Reward RewardTemplate::Generate() const {
  Reward reward(_rewardBox);
  for (const auto& resource : _nonRandomRewards) reward.Add(resource());
  for (const RandomGroup& group : _randomGroups) {
    // Weights 1 and 3 give the second one three times in four.
    reward.Add(PickByWeight(group.rewards, &WeightedReward::weight).first->resourceTemplate());
  }
  return reward;
}

}  // namespace vantor
