/*
 * Keeps the player's A/B test picks as one object under one key of his DataCache. Changes go
 * through Get, an edit of the list, and Set; without Set an edit isn't handed back for storing.
 */
#include "configuration/remote/AbGroupPickHistory.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "player/store/DataCache.h"

namespace vantor {

void AbGroupPick::Describe(engine::TypeBuilder& type) {
  type.Class<AbGroupPick>()
      .Field("abTestId", &AbGroupPick::abTestId)
      .Field("abGroupId", &AbGroupPick::abGroupId)
      .Field("isPassed", &AbGroupPick::isPassed)
      .Field("timestamp", &AbGroupPick::timestamp);
}

void AbGroupPickHistory::Describe(engine::TypeBuilder& type) {
  type.Class<AbGroupPickHistory>().Field("abGroupPicks", &AbGroupPickHistory::abGroupPicks);
}

std::shared_ptr<AbGroupPickHistory> AbGroupPickHistory::Get(const DataCache& dataCache) {
  auto history = dataCache.GetObject<AbGroupPickHistory>(kStoredKey);
  // The empty history is a fresh object that the cache doesn't know until Set is called.
  return history ? history : std::make_shared<AbGroupPickHistory>();
}

void AbGroupPickHistory::Set(DataCache& dataCache, std::shared_ptr<AbGroupPickHistory> history) {
  dataCache.SetObject(kStoredKey, std::move(history), true);
}

void AbGroupPickHistory::CleanByMarkingAsPast(DataCache& dataCache, const AbGroupPick& pick) {
  const auto history = Get(dataCache);
  for (AbGroupPick& entry : history->abGroupPicks) {
    // Ends the first open entry with both ids and stops there; when none matches, nothing is
    // stored.
    if (entry.isPassed || entry.abTestId != pick.abTestId || entry.abGroupId != pick.abGroupId) continue;
    entry.isPassed = true;
    return Set(dataCache, history);
  }
}

bool AbGroupPickHistory::Contains(std::string_view abTestId) const {
  // Counts passed picks and those without a group too.
  return std::ranges::find(abGroupPicks, abTestId, &AbGroupPick::abTestId) != abGroupPicks.end();
}

const AbGroupPick* AbGroupPickHistory::Newest(bool withPassed) const {
  const AbGroupPick* newest = nullptr;
  for (const AbGroupPick& pick : abGroupPicks) {
    if (pick.abGroupId.empty() || (pick.isPassed && !withPassed)) continue;
    // With equal timestamps the earlier entry in the list wins. The pointer leads into
    // abGroupPicks, so it holds only until that list changes.
    if (newest == nullptr || pick.timestamp > newest->timestamp) newest = &pick;
  }
  return newest;
}

}  // namespace vantor
