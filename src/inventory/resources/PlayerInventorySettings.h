#pragma once

#include "backend/clients/OverridableRemoteSettingsAsset.h"
#include "engine/types/Enum.h"
#include "inventory/resources/PlayerInventory.h"

namespace vantor {

class DataCache;
class DataCacheLocal;

ENGINE_ENUM(ComparerResult, LOCAL_IS_MORE_ADVANCED, REMOTE_IS_MORE_ADVANCED, LOCAL_IS_EQUIVALENT_TO_REMOTE,
            FAILED_FETCHING_REMOTE, SKIPPED_FETCHING_REMOTE);

// Tells which of two copies of an inventory is ahead.
class AInventoryComparer : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual ComparerResult ShouldKeepLocal(const PlayerInventory& local, const PlayerInventory& remote) const = 0;
};

// The one with more entries. So it is also without a comparer.
class NbResourceInventoryComparer : public AInventoryComparer {
 public:
  static void Describe(engine::TypeBuilder& type);
  static ComparerResult ShouldKeepLocalStatic(const PlayerInventory& local, const PlayerInventory& remote);
  ComparerResult ShouldKeepLocal(const PlayerInventory& local, const PlayerInventory& remote) const override {
    return ShouldKeepLocalStatic(local, remote);
  }
};

// The one with more of a resource.
class MaxResourceInventoryComparer : public AInventoryComparer {
 public:
  static void Describe(engine::TypeBuilder& type);
  ComparerResult ShouldKeepLocal(const PlayerInventory& local, const PlayerInventory& remote) const override;

 private:
  std::string _resourceId;
};

// Brings into the inventory what older versions of the game kept elsewhere.
class AInventoryPatcher : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Answers the ids of the resources that it has changed.
  virtual std::vector<std::string> ApplyPatch(PlayerInventory& inventory, DataCache& dataCache,
                                              DataCacheLocal& dataCacheLocal) const = 0;
};

// The settings asset "ZelkorServices/AccountProgression/PlayerInventory".
class PlayerInventorySettings : public OverridableRemoteSettingsAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when there is no such asset.
  static engine::Ptr<PlayerInventorySettings> Instance();

  bool SaveDataOnline() const { return _saveDataOnline; }
  bool DebugApiCalls() const { return _debugApiCalls; }
  int DebounceWindowMs() const { return _debounceWindowMs; }
  int DebounceMaxDelayMs() const { return _debounceMaxDelayMs; }
  bool UseInventoryRoutes() const { return _useInventoryRoutes; }
  const std::vector<engine::Ptr<AInventoryPatcher>>& InventoryPatchers() const { return _inventoryPatchers; }
  ComparerResult Compare(const PlayerInventory& local, const PlayerInventory& remote) const;

 protected:
  const std::string& OverridableUrl(const ModuleUrls& urls) const override { return urls.player_inventory; }

 private:
  bool _saveDataOnline = false;  // whether the server has a copy
  bool _debugApiCalls = false;
  int _debounceWindowMs = 300'000;    // from the last change to the upload
  int _debounceMaxDelayMs = 600'000;  // from the first one
  bool _useInventoryRoutes = false;   // sends single resources instead of the whole inventory
  engine::Ptr<AInventoryComparer> _inventoryComparer;
  std::vector<engine::Ptr<AInventoryPatcher>> _inventoryPatchers;
};

}  // namespace vantor
