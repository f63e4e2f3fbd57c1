/*
 * Declares the patcher, which carries out the changes of values that the server asks for, and the
 * rule that makes their list read-only. Applying and acknowledging are separate steps, each with
 * its own list of ids.
 */
#pragma once

#include "framework/storage/DataCacheLocal.h"
#include "player/store/DataCacheOnlineConfig.h"
#include "player/store/PlayerDataRecords.h"

namespace vantor {

class DataCacheController;

// The list of patches is the server's.
class ServerPatchKeyAuthority : public ADataCacheReadOnlyKeySpecifier {
 public:
  static void Describe(engine::TypeBuilder& type);
  KeyComparerEntry GetReadOnlyKey() const override;
};

// Applies the values that the server has set for the player, each patch once.
class DataCachePatcher : public engine::Shared {
 public:
  static constexpr const char* SERVER_PATCHES_CACHE_KEY = "OnlineDataCache.ServerPatches";
  // Uploaded like other data, so that another device of the player doesn't apply the same patches
  // again.
  static constexpr const char* CLIENT_APPLIED_PATCHES_CACHE_KEY = "OnlineDataCache.ClientAppliedPatches";
  static constexpr const char* CLIENT_ACKNOWLEDGED_PATCHES_KEY = "OnlineDataCache.ClientAcknowledgedPatches";

  DataCachePatcher(engine::Ref<DataCacheLocal> dataCacheLocal, engine::Ref<DataCacheController> dataCacheController);

  void ApplyPatches();
  // In the order of the server's list, whether they have been applied or not.
  std::vector<ServerPatch> GetNonAcknowledgedPatches() const;
  void AcknowledgePatch(const ServerPatch& patch);

 private:
  using Ids = std::vector<std::string>;
  std::vector<ServerPatch> PatchesWithout(const char* idsKey) const;
  void AddIds(const char* idsKey, const Ids& ids);

  const engine::Ref<DataCacheLocal> _dataCacheLocal;
  const engine::Ref<DataCacheController> _dataCacheController;
};

}  // namespace vantor
