/*
 * Brings the values of the server's patches into the device's cache. The list of patches is only
 * read here; which of them are done is told by two lists of ids that the client keeps, one for
 * applied and one for acknowledged patches. What changes is also marked dirty at the controller,
 * so that the server learns of it.
 */
#include "player/store/DataCachePatcher.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "player/store/DataCacheController.h"
#include "player/store/ReceivedValues.h"

namespace vantor {

void ServerPatchKeyAuthority::Describe(engine::TypeBuilder& type) {
  type.Class<ServerPatchKeyAuthority>("Zelkor.DataCacheNS.ServerPatchKeyAuthority")
      .Base<ADataCacheReadOnlyKeySpecifier>();
}

KeyComparerEntry ServerPatchKeyAuthority::GetReadOnlyKey() const {
  return {DataCachePatcher::SERVER_PATCHES_CACHE_KEY, OverrideAuthorityType::SERVER_AUTHORITY, nullptr, true};
}

DataCachePatcher::DataCachePatcher(engine::Ref<DataCacheLocal> dataCacheLocal,
                                   engine::Ref<DataCacheController> dataCacheController)
    : _dataCacheLocal(std::move(dataCacheLocal)), _dataCacheController(std::move(dataCacheController)) {}

std::vector<ServerPatch> DataCachePatcher::PatchesWithout(const char* idsKey) const {
  const auto patches = _dataCacheLocal->GetObject<std::vector<ServerPatch>>(SERVER_PATCHES_CACHE_KEY);
  if (!patches) return {};
  // Filtered in a copy, so the cached list stays as the server sent it. The order stays too.
  std::vector<ServerPatch> others = *patches;
  if (const auto ids = _dataCacheLocal->GetObject<Ids>(idsKey)) {
    std::erase_if(others, [&](const ServerPatch& patch) { return std::ranges::count(*ids, patch.patchId) > 0; });
  }
  return others;
}

void DataCachePatcher::AddIds(const char* idsKey, const Ids& added) {
  const auto known = _dataCacheLocal->GetObject<Ids>(idsKey);
  const auto ids = known ? std::make_shared<Ids>(*known) : std::make_shared<Ids>();
  ids->insert(ids->end(), added.begin(), added.end());
  _dataCacheLocal->SetObject(idsKey, ids);
  _dataCacheController->SetDirty(idsKey, ValueKind::FILE_STORAGE_STRING, false);
}

void DataCachePatcher::ApplyPatches() {
  std::vector<ServerPatch> patches = PatchesWithout(CLIENT_APPLIED_PATCHES_CACHE_KEY);
  if (patches.empty()) return;
  // The latest value has to win: 60 at time 1 and then 70 at 5000000000 leave 70. Patches of the
  // same time keep the server's order.
  std::ranges::stable_sort(patches, {}, &ServerPatch::timestamp);
  Ids applied;
  for (const ServerPatch& patch : patches) {
    for (const auto& [key, data] : patch.data) {
      // A patch can't replace the login. The rest of it still applies, and its id counts as
      // applied.
      if (IsLoginKey(key)) continue;
      ValueKind kind = ValueKind::PLAYER_PREF_INT;  // as of all deletions
      if (data.empty()) {
        _dataCacheLocal->DeleteKey(key);
      } else {
        kind = StoreReceived(*_dataCacheLocal, key, data);
      }
      // Marked after a deletion too, or the next fetch could bring the deleted value back.
      _dataCacheController->SetDirty(key, kind, false);
    }
    applied.push_back(patch.patchId);
  }
  // A kill between the two applies them once more; the other way round they would be lost.
  _dataCacheLocal->Save();
  AddIds(CLIENT_APPLIED_PATCHES_CACHE_KEY, applied);
  _dataCacheLocal->Save();  // before the player goes on from these values
}

std::vector<ServerPatch> DataCachePatcher::GetNonAcknowledgedPatches() const {
  return PatchesWithout(CLIENT_ACKNOWLEDGED_PATCHES_KEY);
}

void DataCachePatcher::AcknowledgePatch(const ServerPatch& patch) {
  AddIds(CLIENT_ACKNOWLEDGED_PATCHES_KEY, {patch.patchId});
}

}  // namespace vantor
