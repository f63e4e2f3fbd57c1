#pragma once

#include <memory>

#include "core/log/ZelLog.h"
#include "inventory/resources/PlayerInventoryEvents.h"
#include "inventory/resources/PlayerInventorySettings.h"

namespace vantor {

class OnlineCheckerService;
class PlayerInventoryApiClient;

// How far changes have to be saved when a call returns. What isn't written at once is written soon.
ENGINE_ENUM(PersistencePolicy, DONT_SAVE = -1, RAM_AND_DEBOUNCE_LOCAL_AND_REMOTE, RAM_AND_LOCAL_AND_DEBOUNCE_REMOTE,
            RAM_AND_LOCAL_AND_REMOTE);

// Keeps the inventory: in memory, on the device and on the server. How it reaches the server is up to those who derive.
class APlayerInventoryController : public engine::Shared {
 public:
  struct Services {
    engine::Ref<OnlineCheckerService> onlineChecker;
    engine::Ref<DataCache> dataCache;
    engine::Ref<DataCacheLocal> dataCacheLocal;
    engine::Ptr<PlayerInventorySettings> settings;
    const ResourcesCatalogueDto* catalogue = nullptr;
  };
  static constexpr const char* kEmitter = "PlayerInventoryService";
  static constexpr const char* ONLINE_DATA_CACHE_KEY = "inventory";
  static constexpr const char* INVENTORY_ROUTES_KEY = "PlayerInventory.Inventory";

  ~APlayerInventoryController() override;

  // Takes the best of the copies that there are, and what the catalogue grants. False when the player may have an
  // inventory that nobody could fetch; nothing is stored then.
  engine::Task<bool> InitializeInventory();
  // What was remarkable about it.
  const std::vector<std::string>& Issues() const { return _issues; }
  virtual void Dispose() { isDisposed = true; }

  const vantor::PlayerInventory& PlayerInventory() const { return *inventory; }
  int AddQuantity(std::string_view resourceId, int quantity, const TransactionContext* context);
  bool SetQuantity(std::string_view resourceId, int quantity, const TransactionContext* context);
  void DeleteResource(std::string_view resourceId, const TransactionContext* context);

  // At the end, when it is SavedTogether with something.
  void PersistData(PersistencePolicy persistencePolicy);

  engine::Event<void(const InventoryTransactionData&)> OnTransaction;

 protected:
  APlayerInventoryController(Services services, std::string storageKey);

  // Everything that has changed, by the ids.
  virtual void MarkAsDirty(const std::vector<std::string>& resourceIds) {}
  virtual void DoPersistData(PersistencePolicy persistencePolicy) = 0;
  // Puts what the server doesn't know yet over its copy.
  virtual void ReapplyDirtyResources(vantor::PlayerInventory& remote) const {}

  const Services services;
  const std::string storageKey;
  std::shared_ptr<vantor::PlayerInventory> inventory;
  engine::Ptr<PlayerInventoryApiClient> client;
  bool isNew = false;  // nothing was stored that could be read
  bool isDisposed = false;

 private:
  std::shared_ptr<vantor::PlayerInventory> Load(const std::string& key) const;
  bool AdoptOtherInventory();
  engine::Task<ComparerResult> SyncWithServer();
  bool ApplyPatches();
  bool InitializeInitialQuantities();

  void PersistTogether();
  void Persist();
  void FinalizeTransaction(std::string_view resourceId, const TransactionContext* context, int quantity, int balance);

  std::vector<std::string> _issues;
  int _transactionsCounter = 0;
  bool _isStarting = false;
  PersistencePolicy _maxPersistencePolicy = PersistencePolicy::DONT_SAVE;
  bool _isHeld = false;  // what is in memory must not replace what is stored
  engine::Subscription _savedTogether;
};

// The whole inventory is one value of the player's online data.
class PlayerInventoryOnlineDataCacheController : public APlayerInventoryController {
 public:
  explicit PlayerInventoryOnlineDataCacheController(Services services)
      : APlayerInventoryController(std::move(services), ONLINE_DATA_CACHE_KEY) {}

 protected:
  void DoPersistData(PersistencePolicy persistencePolicy) override;
};

}  // namespace vantor
