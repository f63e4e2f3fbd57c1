#pragma once

#include "framework/storage/DataCacheLocal.h"

namespace vantor {
struct StoredDataItem;
}

// Values that come as text from the server or a snapshot.
namespace vantor {

// Who is signed in is the device's own business: no text from elsewhere changes it, and none takes it away.
bool IsLoginKey(std::string_view key);

// Stores the value as what it stands for.
ValueKind StoreReceived(DataCacheLocal& store, std::string_view key, const std::string& text);

// These values instead of all that the device has.
void ReplaceByReceived(DataCacheLocal& store, const std::vector<StoredDataItem>& items);

}  // namespace vantor
