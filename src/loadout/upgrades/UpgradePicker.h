#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Shared.h"

namespace vantor {

class LoadoutProgression;
struct LoadoutItem;
struct UpgradesConfigDTO;

// Remembers what a player was offered, so that new offers bring something else. One lives for a level-up with all its
// rerolls.
class UpdgradePickerTimesShownCounter : public engine::Shared {
 public:
  int GetTimesShown(const std::string& id) const;
  void Increment(const std::string& id) { ++_timesShown[id]; }
  bool IsPreviousReroll(const std::string& id) const { return _previousReroll.contains(id); }
  void SetPreviousReroll(const std::vector<std::string>& ids) { _previousReroll = {ids.begin(), ids.end()}; }
  void Clear();

 private:
  std::unordered_map<std::string, int> _timesShown;
  std::set<std::string> _previousReroll;
};

// All that one kind of offer could hold now, such as every wagon that has a level left.
class UpgradePickerGroup {
 public:
  UpgradePickerGroup(engine::Ptr<UpdgradePickerTimesShownCounter> counter, const UpgradesConfigDTO& config,
                     engine::Ref<LoadoutProgression> progression);

  // Takes what is unlocked and below its maximum; of a kind of which the player has the most that he can have, only
  // what he has.
  void TryAddItem(const LoadoutItem& item, int maxLevel, bool hasReachedMaxCount);

  const UpgradesConfigDTO& Config() const { return *_config; }
  bool IsEmpty() const { return _entities.empty(); }
  // The group's share of the chance. It grows the less of it the player has.
  float Weight() const;
  bool IsRepetition() const;  // the last offer had all of it

  // Up to so many different ids: what was shown least, and better what has a low level.
  std::vector<std::string> GetRandomEntities(int maxCount) const;

 private:
  friend class UpgradePicker;
  struct ItemToUpgrade {
    std::string id;
    int level;
  };
  struct LeastShown {
    int times, items;
  };
  LeastShown FindLeastShown() const;

  engine::Ptr<UpdgradePickerTimesShownCounter> _counter;
  const UpgradesConfigDTO* _config;
  engine::Ref<LoadoutProgression> _progression;
  std::vector<ItemToUpgrade> _entities;
  int64_t _ownedUpgradesCount = 0;
};

// What a level-up can offer now:
//
//   const UpgradePickerGroup* group = picker->GetRandomGroup();
//   const std::vector<std::string> offer = group->GetRandomEntities(group->Config().maxOptions);
//
// Make a new one for each offer.
class UpgradePicker {
 public:
  void TryAddGroup(UpgradePickerGroup group);
  bool IsEmpty() const { return _groups.empty(); }
  bool IsRerollAvailable() const;                    // whether the next offer would differ from the last one
  const UpgradePickerGroup* GetRandomGroup() const;  // none when there is nothing to offer

 private:
  std::vector<const UpgradePickerGroup*> FindCandidates() const;
  std::vector<UpgradePickerGroup> _groups;
};

}  // namespace vantor
