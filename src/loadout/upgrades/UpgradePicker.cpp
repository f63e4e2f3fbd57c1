/*
 * Draws the offer of a level-up in two steps: a group by rank and weight, then different ids from
 * that group. Groups are filled by TryAddItem before the picker takes them, since it drops empty
 * ones. GetRandomEntities is const but writes into the shared counter, so the next picker with the
 * same counter ranks by what was shown before.
 */
#include "loadout/upgrades/UpgradePicker.h"

#include <algorithm>
#include <climits>
#include <tuple>

#include "configuration/game/CombatConfigDTO.h"
#include "core/values/RandomHelper.h"
#include "loadout/items/LoadoutProgression.h"

namespace vantor {

int UpdgradePickerTimesShownCounter::GetTimesShown(const std::string& id) const {
  const auto found = _timesShown.find(id);
  return found != _timesShown.end() ? found->second : 0;
}

void UpdgradePickerTimesShownCounter::Clear() {
  _timesShown.clear();
  _previousReroll.clear();
}

UpgradePickerGroup::UpgradePickerGroup(engine::Ptr<UpdgradePickerTimesShownCounter> counter,
                                       const UpgradesConfigDTO& config, engine::Ref<LoadoutProgression> progression)
    : _counter(std::move(counter)), _config(&config), _progression(std::move(progression)) {}

void UpgradePickerGroup::TryAddItem(const LoadoutItem& item, int maxLevel, bool hasReachedMaxCount) {
  const int level = item.Level();
  if (!item.unlocked || level >= maxLevel || (hasReachedMaxCount && level == 0)) return;
  if (std::ranges::find(_entities, item.id, &ItemToUpgrade::id) != _entities.end()) return;  // listed twice
  _entities.push_back({item.id, level});
  // Comes after the check for duplicates, so that an id listed twice adds its levels once.
  _ownedUpgradesCount += item.EarnedLevel();
}

float UpgradePickerGroup::Weight() const {
  constexpr float BiasFactor = 5;
  // With baseWeight 10, biasMultiplier 0.1, 8 owned upgrades and 2 of them here, behind is 6 and
  // the weight 10 + 0.1 * 30 = 13.
  const auto behind = static_cast<float>(_progression->GetOwnedUpgradesCount() - _ownedUpgradesCount);
  return static_cast<float>(_config->baseWeight) + _config->biasMultiplier * (behind * BiasFactor);
}

bool UpgradePickerGroup::IsRepetition() const {
  return std::ranges::all_of(_entities, [this](const auto& item) { return _counter->IsPreviousReroll(item.id); });
}

UpgradePickerGroup::LeastShown UpgradePickerGroup::FindLeastShown() const {
  LeastShown least{INT_MAX, 0};
  for (const ItemToUpgrade& item : _entities) {
    const int times = _counter->GetTimesShown(item.id);
    // A new minimum starts at 0 items because the next line counts this same item: 2, 1, 1 times
    // shown give {1, 2}.
    if (times < least.times) least = {times, 0};
    if (times == least.times) ++least.items;
  }
  return least;
}

std::vector<std::string> UpgradePickerGroup::GetRandomEntities(int maxCount) const {
  std::vector<std::string> offer;
  if (maxCount <= 0) return offer;
  const auto timesShown = [this](const ItemToUpgrade* item) { return _counter->GetTimesShown(item->id); };
  std::vector<const ItemToUpgrade*> left;
  for (const ItemToUpgrade& item : _entities) left.push_back(&item);
  // The equal_range below needs this order. It holds through the loop, as Increment touches only
  // an id that has left the list.
  std::ranges::stable_sort(left, {}, timesShown);
  while (!left.empty() && std::ssize(offer) < maxCount) {
    const auto leastShown = std::ranges::equal_range(left, timesShown(left.front()), {}, timesShown);
    std::vector<const ItemToUpgrade*> candidates(leastShown.begin(), leastShown.end());
    const auto isRepeated = [this](const ItemToUpgrade* item) { return _counter->IsPreviousReroll(item->id); };
    // Ids of the last offer drop out only while another with the same count remains, so candidates
    // never gets empty.
    if (!std::ranges::all_of(candidates, isRepeated)) std::erase_if(candidates, isRepeated);

    const auto weightOf = [](const ItemToUpgrade* item) { return 1 / (static_cast<float>(item->level) * 1.5f + 1); };
    const ItemToUpgrade* drawn = PickByWeight(candidates, weightOf).first;
    std::erase(left, drawn);
    _counter->Increment(drawn->id);
    offer.push_back(drawn->id);
  }
  // Set after the loop, so that the draws above compare with the offer before this one.
  _counter->SetPreviousReroll(offer);
  return offer;
}

void UpgradePicker::TryAddGroup(UpgradePickerGroup group) {
  if (!group.IsEmpty()) _groups.push_back(std::move(group));
}

bool UpgradePicker::IsRerollAvailable() const {
  const auto candidates = FindCandidates();
  // All candidates have the same rank, and repetition is part of it, so the first speaks for all.
  return !candidates.empty() && !candidates.front()->IsRepetition();
}

std::vector<const UpgradePickerGroup*> UpgradePicker::FindCandidates() const {
  // One card alone is no choice, and the last offer isn't another one. Then comes the least shown count, and among them
  // those that still have a choice.
  using Rank = std::tuple<bool, bool, int, bool>;
  // Ranks compare from left to right and the lowest wins: a group that isn't a repetition beats
  // one that is, even if it was shown more often. This start is the worst rank, so any group with
  // a positive weight can replace or equal it.
  Rank best(true, true, INT_MAX, true);
  std::vector<const UpgradePickerGroup*> candidates;
  for (const UpgradePickerGroup& group : _groups) {
    if (group.Weight() <= 0) continue;
    const auto [times, items] = group.FindLeastShown();
    const Rank rank(group._entities.size() == 1, group.IsRepetition(), times, items == 1);
    if (rank > best) continue;
    if (rank < best) candidates.clear();
    best = rank;
    candidates.push_back(&group);
  }
  return candidates;
}

// The result points into _groups, so it holds only while this picker lives and gets no further
// group.
const UpgradePickerGroup* UpgradePicker::GetRandomGroup() const {
  return PickByWeight(FindCandidates(), &UpgradePickerGroup::Weight).first;
}

}  // namespace vantor
