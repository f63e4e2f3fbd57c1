/*
 * Collects what a player gets and hands it out. Resources enter a reward through Add, which merges
 * those with equal keys, and Merge, Scaled and Split build on it. Since rewards share their
 * resources, merging and scaling don't alter one but yield another, or the same for what can't be
 * counted. Claim lets each resource give itself to the player, whereas the order and the
 * background for showing come from the RewardService.
 */
#include "progress/rewards/Reward.h"

#include <algorithm>
#include <cmath>

#include "configuration/game/EconomyConfigDTO.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "engine/base/Format.h"
#include "framework/storage/SavedTogether.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

using engine::Ptr;

std::string RewardKey::ToString() const { return engine::EnumText(group) + " " + id; }

// Overrides start from this result and add their own: a countable resource its count, a currency
// then its name, description and icon.
RewardVisualData ARewardResource::GetVisualData() const {
  RewardVisualData data;
  data.key = _key;
  data.background = GetService<RewardService>()->GetGroupSettings(_key.group).background;
  data.showAsSeparateStep = true;
  return data;
}

std::string ACountableRewardResource::ToString() const { return Id() + "=" + std::to_string(_count); }

RewardVisualData ACountableRewardResource::GetVisualData() const {
  RewardVisualData data = ARewardResource::GetVisualData();
  data.count = _count;
  return data;
}

Ptr<ARewardResource> ACountableRewardResource::Merged(const ARewardResource& other) {
  // value() throws when the other has no count, so whatever shares a key with a countable resource
  // must be countable too.
  return WithCount(AddSaturated(_count, other.Count().value()));
}

Ptr<ARewardResource> ACountableRewardResource::Scaled(float fraction) {
  // Rounding up keeps small rewards from vanishing: 3 scaled by 0.5 is 1.5 and becomes 2. A
  // fraction of 0 gives a count of 0, which Reward::Add then drops.
  return WithCount(CeilToInt(static_cast<float>(_count) * fraction));
}

RewardBox::RewardBox(const RewardBoxesConfigDTO& config)
    : name(config.name), closedBoxSprite(config.closedBoxIconId), openedBoxSprite(config.openedBoxIconId) {}

bool operator==(const RewardBox& a, const RewardBox& b) {
  // The name doesn't matter: boxes with the same two sprites are equal.
  return a.closedBoxSprite.Address() == b.closedBoxSprite.Address() &&
         a.openedBoxSprite.Address() == b.openedBoxSprite.Address() && a.IsValid() == b.IsValid();
}

std::string RewardBox::ToString() const {
  return IsValid() ? engine::Format("RewardBox({0}/{1})", closedBoxSprite.Address(), openedBoxSprite.Address())
                   : "RewardBox(Invalid)";
}

Reward& Reward::Add(const Ptr<ARewardResource>& resource) {
  // What can't be counted has no value here, which differs from 0, so it gets in.
  if (!resource || resource->Count() == 0) return *this;
  // A merged resource takes the place of the old one, so the list keeps the order in which the
  // keys first came.
  const auto existing = std::ranges::find(_resources, resource->Key(), &ARewardResource::Key);
  if (existing == _resources.end()) {
    _resources.push_back(resource);
  } else {
    *existing = (*existing)->Merged(*resource);
  }
  return *this;
}

Reward& Reward::Merge(const Reward& other) {
  for (const auto& resource : ResourceList(other._resources)) Add(resource);  // the other may be this one
  if (!HasBox()) {
    _rewardBox = other._rewardBox;
  } else if (other.HasBox() && _rewardBox != other._rewardBox) {
    ZEL_LOG(WARNING, engine::Format("Merging reward boxes with different boxes: {0} and {1}", _rewardBox.ToString(),
                                    other._rewardBox.ToString()));
  }
  return *this;
}

Reward Reward::Scaled(float multiplier) const {
  // The box is carried over unscaled, and stays even if no resource is left.
  Reward scaled(_rewardBox);
  for (const auto& resource : _resources) scaled.Add(resource->Scaled(multiplier));
  return scaled;
}

std::vector<Reward> Reward::Split() const {
  std::vector<Reward> rewards;
  for (const auto& resource : _resources) rewards.push_back(Reward(_rewardBox).Add(resource));
  return rewards;
}

void Reward::RemoveGroup(RewardGroup group) {
  std::erase_if(_resources, [&](const auto& resource) { return resource->Key().group == group; });
}

Ptr<ARewardResource> Reward::Get(const RewardKey& key) const {
  const auto found = std::ranges::find(_resources, key, &ARewardResource::Key);
  return found != _resources.end() ? *found : nullptr;
}

Reward::ResourceList Reward::GetSortedResources() const {
  ResourceList sorted = _resources;
  // One resource or none needs no order, so the RewardService isn't needed either.
  if (sorted.size() < 2) return sorted;
  const auto service = GetService<RewardService>();
  // Being stable, the sort leaves resources that compare as equal in the order in which they came.
  std::ranges::stable_sort(sorted, [&](const auto& a, const auto& b) { return service->CompareResources(*a, *b) < 0; });
  return sorted;
}

// The check must come first, since front() of an empty list is undefined.
Ptr<ARewardResource> Reward::GetMainResource() const { return IsEmpty() ? nullptr : GetSortedResources().front(); }

void Reward::Claim() const {
  // Lives until the method ends, so that every Claim in the loop falls within it.
  const SavedTogether save;
  for (const auto& resource : _resources) resource->Claim();
  ZEL_LOG(INFO, "Claimed reward: " + ToString());
}

void Reward::Show() const { RewardHelper::Show(*this); }

std::string Reward::ToString() const {
  std::string text;
  for (const auto& resource : _resources) text += (text.empty() ? "" : ", ") + resource->ToString();
  if (HasBox()) text += (text.empty() ? "" : ", ") + _rewardBox.ToString();
  return text;
}

// Unlike ToString this leaves out the box, and a resource may write itself differently here.
std::string Reward::ToAnalyticString() const {
  std::string text;
  for (const auto& resource : _resources) text += (text.empty() ? "" : ", ") + resource->ToAnalyticString();
  return text;
}

}  // namespace vantor
