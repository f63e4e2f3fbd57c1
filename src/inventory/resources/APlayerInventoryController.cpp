/*
 * Starts the player's inventory from the copies on the device and the server, then applies
 * transactions to it and decides when they are saved. During the start, changes only collect the
 * strongest persistence policy asked for, and one PersistData at the end acts on it. Later each
 * transaction marks its resource dirty, changes the memory, persists and then tells the listeners.
 * While something is SavedTogether, saving waits for the end of that group. An inventory that is
 * held or disposed is no longer written.
 */
#include "inventory/resources/APlayerInventoryController.h"

#include <algorithm>

#include "backend/online/OnlineCheckerService.h"
#include "engine/base/Format.h"
#include "engine/types/StoredRecords.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryApiClient.h"
#include "inventory/resources/ResourcesCatalogueDto.h"
#include "inventory/resources/TransactionContext.h"
#include "player/store/DataCache.h"

namespace vantor {

using engine::Task;

namespace {

constexpr const char* kLastStorageKey = "PlayerInventory.LastStorageKey";
constexpr int kFirstStartTimeout = 5;  // seconds

// Subtracts as unsigned because signed overflow is undefined; the result wraps instead. 2000000000
// minus -2000000000 gives -294967296.
int Difference(int a, int b) { return static_cast<int>(static_cast<unsigned>(a) - static_cast<unsigned>(b)); }

}  // namespace

// Load uses the services and the storageKey member, so both must stay declared before inventory.
// The "this->" matters: the parameter of the same name has already been moved from.
APlayerInventoryController::APlayerInventoryController(Services given, std::string storageKey)
    : services(std::move(given)),
      storageKey(std::move(storageKey)),
      inventory(Load(this->storageKey)),
      client(engine::New<PlayerInventoryApiClient>(services.settings)),
      _savedTogether(SavedTogether::Ending().Subscribe(this, &APlayerInventoryController::PersistTogether)) {
  if (!inventory) {
    isNew = true;
    inventory = std::make_shared<vantor::PlayerInventory>();
    client->SetTimeout(kFirstStartTimeout);
  }
}

APlayerInventoryController::~APlayerInventoryController() = default;

// Null stands for both nothing stored and text that can't be read. Damaged text is copied to a key
// with a time stamp before the original is deleted, so that a later save under the old key can't
// destroy it.
std::shared_ptr<vantor::PlayerInventory> APlayerInventoryController::Load(const std::string& key) const {
  DataCache& store = *services.dataCache;
  const std::string text = store.GetStringFromFile(key);
  if (text.empty()) return nullptr;
  try {
    return std::make_shared<vantor::PlayerInventory>(engine::FromStored<vantor::PlayerInventory>(text));
  } catch (const engine::FormatError& error) {
    const std::string aside = engine::Format("{0}.damaged.{1}", key, DataCacheLocal::GetTimeStamp());
    ZelLog::Error(kEmitter, engine::Format("The inventory {0} can't be read. Its text is kept as {1}. {2}", key, aside,
                                           error.Message()));
    const SavedTogether save;
    store.SetStringInFile(aside, text, false);
    store.DeleteKey(key, true);
    return nullptr;
  }
}

// --- the start ---

Task<bool> APlayerInventoryController::InitializeInventory() {
  _isStarting = true;
  // Comes before the sync, because an adopted inventory that isn't empty no longer counts as a
  // first start there.
  const bool isAdopted = AdoptOtherInventory();
  const ComparerResult server = co_await SyncWithServer();
  if (isDisposed) co_return false;  // another one has taken over
  if (server == ComparerResult::FAILED_FETCHING_REMOTE && inventory->IsEmpty()) {
    _isHeld = true;  // an empty inventory must not become the player's
    co_return false;
  }

  PersistencePolicy policy = PersistencePolicy::DONT_SAVE;
  if (server == ComparerResult::LOCAL_IS_MORE_ADVANCED) {
    std::vector<std::string> ids;
    for (const ResourceItem& item : inventory->Items()) ids.push_back(item.resourceId);
    // The server is behind in general, not in one resource, so every item is marked for sending.
    MarkAsDirty(ids);
    policy = PersistencePolicy::RAM_AND_LOCAL_AND_REMOTE;
  }
  // Patches come first, so the grants are measured against the patched quantities. Both always
  // run.
  const bool isPatched = ApplyPatches(), isGranted = InitializeInitialQuantities();
  if (isAdopted || isPatched || isGranted || server == ComparerResult::REMOTE_IS_MORE_ADVANCED) {
    policy = std::max(policy, PersistencePolicy::RAM_AND_LOCAL_AND_DEBOUNCE_REMOTE);
  }
  _isStarting = false;
  // Takes the stronger of this policy and what transactions have collected: a grant asks for 0,
  // but with a policy of 2 everything is saved once, at 2.
  PersistData(policy);
  // Written only after a completed start, so one that was held or disposed looks at the other copy
  // again next time.
  services.dataCache->SetStringInFile(kLastStorageKey, storageKey, false);
  co_return true;
}

// The settings have changed the way in which the inventory is stored. Afterwards the other copy grows old, and is never
// looked at again.
bool APlayerInventoryController::AdoptOtherInventory() {
  if (services.dataCache->GetStringFromFile(kLastStorageKey) == storageKey) return false;
  // The other copy plays the part of the remote in the comparison, and replaces the inventory only
  // if it is more advanced.
  const auto other = Load(storageKey == INVENTORY_ROUTES_KEY ? ONLINE_DATA_CACHE_KEY : INVENTORY_ROUTES_KEY);
  if (!other || services.settings->Compare(*inventory, *other) != ComparerResult::REMOTE_IS_MORE_ADVANCED) return false;
  inventory->SetItems(other->Items());
  _issues.push_back("FALLBACK_ON_OTHER_INVENTORY");
  return true;
}

// Without inventory routes the server is asked only while the inventory is empty. Skipping means
// that the local copy is good enough to go on with; failing together with an empty inventory makes
// InitializeInventory hold back all saving.
Task<ComparerResult> APlayerInventoryController::SyncWithServer() {
  const bool isFirstStart = inventory->IsEmpty();
  if (!services.settings->SaveDataOnline() || (!services.settings->UseInventoryRoutes() && !isFirstStart)) {
    co_return ComparerResult::SKIPPED_FETCHING_REMOTE;
  }
  // An empty inventory goes on to the request even when offline. The failure is then reported as
  // such, whereas a skip would let the empty inventory be saved.
  if (!co_await services.onlineChecker->IsOnline() && !isFirstStart) co_return ComparerResult::SKIPPED_FETCHING_REMOTE;

  std::optional<std::vector<ResourceItem>> items;
  try {
    items = co_await client->GetPlayerInventory();
  } catch (const engine::Error& error) {
    if (isDisposed) co_return ComparerResult::FAILED_FETCHING_REMOTE;
    ZelLog::Exception(kEmitter, std::current_exception());
    _issues.push_back("FAILED_FETCHING_REMOTE_EXCEPTION: " + error.Message());
    co_return ComparerResult::FAILED_FETCHING_REMOTE;
  }
  if (!items) {
    ZelLog::Error(kEmitter, "[FetchData] Items list is null. Couldn't parse response data.");
    _issues.push_back("FAILED_FETCHING_REMOTE_ITEMS_NULL");
    co_return ComparerResult::FAILED_FETCHING_REMOTE;
  }

  vantor::PlayerInventory remote(std::move(*items));
  const ComparerResult result = services.settings->Compare(*inventory, remote);
  if (result == ComparerResult::REMOTE_IS_MORE_ADVANCED) {
    // Has to happen before SetItems, which would otherwise replace local changes that the server
    // hasn't seen.
    ReapplyDirtyResources(remote);
    inventory->SetItems(remote.Items());
  }
  if (result != ComparerResult::LOCAL_IS_EQUIVALENT_TO_REMOTE) _issues.push_back(engine::EnumText(result));
  co_return result;
}

bool APlayerInventoryController::ApplyPatches() {
  bool isPatched = false;
  for (const auto& patcher : services.settings->InventoryPatchers()) {
    const auto changed = patcher->ApplyPatch(*inventory, *services.dataCache, *services.dataCacheLocal);
    MarkAsDirty(changed);
    isPatched |= !changed.empty();
  }
  return isPatched;
}

// With an initial quantity of 5, a permanent resource at 2 is raised to 5. A consumable one that
// has an entry is left alone even at 0, so spent goods don't come back. A resource without a known
// category is treated as consumable.
bool APlayerInventoryController::InitializeInitialQuantities() {
  // Lives only as long as this call, so listeners must not keep the pointer they get with the
  // transaction.
  const TransactionContext context("initial_inventory");
  bool isGranted = false;
  for (const ResourceDto& resource : services.catalogue->Resources()) {
    if (resource.initialQuantity < 1) continue;
    // What is meant to be spent is granted once, everything else is filled up.
    const ResourceCategoryDto* category = services.catalogue->FindCategory(resource.categoryId);
    const bool isOnce = category == nullptr || category->isConsumable;
    if (isOnce && inventory->Find(resource.resourceId) != nullptr) continue;
    if (inventory->GetQuantity(resource.resourceId) >= resource.initialQuantity) continue;
    isGranted |= SetQuantity(resource.resourceId, resource.initialQuantity, &context);
  }
  return isGranted;
}

// --- transactions ---

int APlayerInventoryController::AddQuantity(std::string_view resourceId, int quantity,
                                            const TransactionContext* context) {
  // A change of 0 marks nothing, saves nothing and raises no event.
  if (quantity == 0) return inventory->GetQuantity(resourceId);
  if (resourceId.empty()) {
    ZelLog::Error(kEmitter, "Tried to add a quantity to the inventory with an empty resourceId");
    return 0;
  }
  const std::string id(resourceId);  // listeners may delete the entry that it came from
  MarkAsDirty({id});
  // The balance is kept from before the listeners run, so the returned value doesn't include what
  // they change in turn.
  const int balance = inventory->Add(id, quantity);
  FinalizeTransaction(id, context, quantity, balance);
  return balance;
}

bool APlayerInventoryController::SetQuantity(std::string_view resourceId, int quantity,
                                             const TransactionContext* context) {
  const int difference = Difference(quantity, inventory->GetQuantity(resourceId));
  if (difference != 0) AddQuantity(resourceId, difference, context);
  return difference != 0;
}

void APlayerInventoryController::DeleteResource(std::string_view resourceId, const TransactionContext* context) {
  if (resourceId.empty()) {
    ZelLog::Error(kEmitter, "Tried to delete a resource from the inventory with an empty resourceId");
    return;
  }
  const std::string id(resourceId);
  MarkAsDirty({id});
  const ResourceItem* item = inventory->Find(id);
  if (item == nullptr) return;
  // Read before Remove, after which the item may be gone. The transaction reports the loss as a
  // negative quantity: 7 becomes -7, with a balance of 0.
  const int quantity = Difference(0, item->quantity);
  inventory->Remove(id);
  FinalizeTransaction(id, context, quantity, 0);
}

void APlayerInventoryController::FinalizeTransaction(std::string_view resourceId, const TransactionContext* context,
                                                     int quantity, int balance) {
  PersistData(PersistencePolicy::RAM_AND_DEBOUNCE_LOCAL_AND_REMOTE);
  // Saving has been requested before listeners hear of it. Numbers start at 0 and are taken before
  // the event is raised, so a transaction made by a listener gets a higher one.
  OnTransaction.Raise({std::string(resourceId), quantity, balance, _transactionsCounter++, context});
}

// --- persistence ---

void APlayerInventoryController::PersistData(PersistencePolicy persistencePolicy) {
  // The policies are ordered by how far they save, so the maximum satisfies all requests collected
  // so far.
  _maxPersistencePolicy = std::max(_maxPersistencePolicy, persistencePolicy);
  if (!_isStarting && !SavedTogether::IsAny()) Persist();
}

void APlayerInventoryController::PersistTogether() {
  // DONT_SAVE means that nothing was requested during the group. Otherwise the policy is raised to
  // at least a local save, so the inventory is written along with the rest.
  if (_isStarting || _maxPersistencePolicy == PersistencePolicy::DONT_SAVE) return;
  _maxPersistencePolicy = std::max(_maxPersistencePolicy, PersistencePolicy::RAM_AND_LOCAL_AND_DEBOUNCE_REMOTE);
  Persist();
}

void APlayerInventoryController::Persist() {
  // Reset before saving, so a request made meanwhile is kept for the next time. The collected
  // policy is dropped even if the inventory is held or disposed.
  const PersistencePolicy policy = std::exchange(_maxPersistencePolicy, PersistencePolicy::DONT_SAVE);
  if (!_isHeld && !isDisposed) DoPersistData(policy);
}

void PlayerInventoryOnlineDataCacheController::DoPersistData(PersistencePolicy persistencePolicy) {
  // Policies 1 and 2 save now. 2 starts SaveAndUpload without waiting for it, 1 calls Save, and 0
  // only hands the object to the cache.
  const bool saveNow = persistencePolicy >= PersistencePolicy::RAM_AND_LOCAL_AND_DEBOUNCE_REMOTE;
  services.dataCache->SetObject(storageKey, inventory, services.settings->SaveDataOnline(), false, saveNow);
  if (persistencePolicy == PersistencePolicy::RAM_AND_LOCAL_AND_REMOTE) {
    services.dataCache->SaveAndUpload().Forget();
  } else if (saveNow) {
    services.dataCache->Save();
  }
}

}  // namespace vantor
