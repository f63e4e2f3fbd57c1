/*
 * Turns text from outside into typed values in the local cache. ReplaceByReceived first deletes
 * the keys that don't come, then passes the ones that do to StoreReceived, and spares the login
 * keys in both steps. StoreReceived makes no such check, so other callers have to ask IsLoginKey
 * themselves.
 */
#include "player/store/ReceivedValues.h"

#include <algorithm>
#include <cmath>

#include "core/log/ZelLog.h"
#include "core/values/StringExtensions.h"
#include "framework/storage/SavedTogether.h"
#include "player/store/DataCacheController.h"
#include "player/store/PlayerDataRecords.h"

namespace vantor {

namespace {

void TellUnfit(std::string_view key, const char* kind, const char* wanted) {
  ZelLog::Error("DataCache", "ProcessDataMerge Key '" + std::string(key) + "' in DataCacheLocal was identified as a " +
                                 kind + ", but can't fit as " + wanted +
                                 ", so it will be stored as a string to avoid overflow issues");
}

}  // namespace

bool IsLoginKey(std::string_view key) {
  return key == "ZelkorAuthToken" || key == "ZelkorAuthUser" || key == "ZelkorAuthID" ||
         key == DataCacheController::PLAYER_CACHE_KEY;
}

ValueKind StoreReceived(DataCacheLocal& store, std::string_view key, const std::string& text) {
  const ValueKind kind = store.SetText(key, text);
  if (kind != ValueKind::FILE_STORAGE_STRING) return kind;
  // Only numbers that stayed strings are reported: 3000000000 parses as int64_t but not as int,
  // while plain words parse as neither and pass silently.
  if (ParseExactly<int64_t>(text)) {
    if (!ParseExactly<int>(text)) TellUnfit(key, "long", "an int");
  } else if (const auto number = ParseExactly<double>(text)) {
    // A double without a fraction counts as unfit even within the float range, such as 1e20.
    const bool fits = std::abs(*number) <= std::numeric_limits<float>::max() && std::trunc(*number) != *number;
    if (!fits) TellUnfit(key, "double", "a float");
  }
  return kind;
}

void ReplaceByReceived(DataCacheLocal& store, const std::vector<StoredDataItem>& items) {
  const SavedTogether save;
  // An empty list deletes everything but the login keys.
  for (const auto& [key, old] : store.GetAllData()) {
    const bool comes = std::ranges::find(items, key, &StoredDataItem::data_key) != items.end();
    if (!comes && !IsLoginKey(key)) store.DeleteKey(key);
  }
  for (const auto& [key, text] : items) {
    if (!IsLoginKey(key)) StoreReceived(store, key, text);
  }
}

}  // namespace vantor
