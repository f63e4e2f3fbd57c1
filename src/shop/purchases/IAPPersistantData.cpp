/*
 * Keeps the purchases in progress, the ids of collected payments and the money spent. The two
 * lists live in memory and are written to the cache together by Save after a change, while the
 * totals are resources of the player's inventory. A purchase enters by SetInProgress, is replaced
 * there as it advances, and leaves by RemoveInProgress when it fails or by Collect when its goods
 * are handed out.
 */
#include "shop/purchases/IAPPersistantData.h"

#include <algorithm>
#include <array>

#include "core/values/MathHelper.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "player/store/DataCache.h"
#include "shop/purchases/IStore.h"

namespace vantor {

using engine::Ptr;

namespace {

// Rounded, not cut off: as a float, 4.99 times 100 falls just short of 499.
int Cents(float usd) { return RoundToInt(usd * 100); }

// The stored list, or a new one.
template <class T>
std::shared_ptr<T> StoredList(const DataCache& store, std::string_view key) {
  auto list = store.GetObject<T>(key);
  return list ? list : std::make_shared<T>();
}

}  // namespace

// The lists are read through the member _dataCache, as the parameter has been moved from. This
// needs _dataCache to be declared before them.
IAPPersistantData::IAPPersistantData(engine::Ref<DataCache> dataCache,
                                     engine::Ref<PlayerInventoryService> playerInventoryService)
    : _dataCache(std::move(dataCache)),
      _playerInventoryService(std::move(playerInventoryService)),
      _iapInProgress(StoredList<IAPPurchases>(*_dataCache, IAP_IN_PROGRESS_CACHE_KEY)),
      _collected(StoredList<std::vector<std::string>>(*_dataCache, IAP_COLLECTED_CACHE_KEY)) {
  // The other methods use each entry without a null check.
  std::erase(*_iapInProgress, nullptr);
  PatchIapResources();
}

// --- purchases ---

Ptr<IAPPurchaseData> IAPPersistantData::GetExistingInProgress(const IAPPurchaseData& purchase) const {
  const auto found = std::ranges::find_if(*_iapInProgress, [&](const auto& one) { return one->IsSame(purchase); });
  return found != _iapInProgress->end() ? *found : nullptr;
}

Ptr<IAPPurchaseData> IAPPersistantData::GetInProgressByPurchasedProduct(const StoreProduct& product) const {
  Ptr<IAPPurchaseData> waiting;
  for (const auto& purchase : *_iapInProgress) {
    if (purchase->productId != product.id) continue;
    // A matching receipt wins at once, even over a waiting record found earlier in the list.
    if (purchase->HasReceipt() && purchase->response->receipt == product.receipt) return purchase;
    if (!purchase->IsPaid()) waiting = purchase;
  }
  return waiting;
}

void IAPPersistantData::SetInProgress(const IAPPurchaseData& purchase) {
  // Copied before the erase, as the caller may pass the very record that is dropped. Later changes
  // to the caller's object reach the store only by another call.
  auto copy = engine::New<IAPPurchaseData>(purchase);
  std::erase_if(*_iapInProgress, [&](const auto& one) { return one->context.FunnelId() == copy->context.FunnelId(); });
  _iapInProgress->push_back(std::move(copy));
  Save();
}

void IAPPersistantData::RemoveInProgress(const std::string& funnelId) {
  const auto isOfFunnel = [&](const auto& one) { return one->context.FunnelId() == funnelId; };
  if (std::erase_if(*_iapInProgress, isOfFunnel) > 0) Save();
}

bool IAPPersistantData::Collect(const IAPPurchaseData& purchase) {
  const std::string transactionId = purchase.response ? purchase.response->transactionId : "";
  // Reads the status, so callers must mark the purchase as Collected only after this call.
  const bool isFirst = purchase.status != IAPStatus::Collected && !IsCollected(transactionId);
  if (isFirst && !transactionId.empty()) _collected->push_back(transactionId);
  std::erase_if(*_iapInProgress, [&](const auto& one) {
    // Also drops records of other funnels that hold the same transaction, or their goods would
    // still seem to be due.
    return one->context.FunnelId() == purchase.context.FunnelId() ||
           (!transactionId.empty() && one->response && one->response->transactionId == transactionId);
  });
  Save();
  return isFirst;
}

bool IAPPersistantData::IsCollected(const std::string& transactionId) const {
  return std::ranges::find(*_collected, transactionId) != _collected->end();
}

bool IAPPersistantData::EnsureSaved(const std::string& transactionId) {
  // Looks in the text of the files rather than in the lists, which hold the payment even when
  // writing failed.
  const auto isSaved = [&] {
    return std::ranges::any_of(std::array{IAP_IN_PROGRESS_CACHE_KEY, IAP_COLLECTED_CACHE_KEY}, [&](const char* key) {
      return DataCacheLocal::GetStringFromFileStatic(key).find(transactionId) != std::string::npos;
    });
  };
  if (isSaved()) return true;
  Save();
  return isSaved();
}

void IAPPersistantData::Save() {
  // Both lists are set before the one Save, because Collect moves a payment from one to the other.
  _dataCache->SetObject(IAP_IN_PROGRESS_CACHE_KEY, _iapInProgress, false);
  _dataCache->SetObject(IAP_COLLECTED_CACHE_KEY, _collected, false);
  _dataCache->Save();
}

// --- what was spent ---

float IAPPersistantData::GetIapLtv() const {
  // Made a float before the division, which would otherwise drop the cents: 499 gives 4.99.
  return static_cast<float>(_playerInventoryService->GetQuantity(IAP_LTV_RESOURCE_ID)) / 100;
}

float IAPPersistantData::SetIapLtv(float usd) {
  _playerInventoryService->SetQuantity(IAP_LTV_RESOURCE_ID, Cents(usd));
  return usd;
}

float IAPPersistantData::RecordPurchase(float usd) {
  const SavedTogether save;
  _playerInventoryService->AddQuantity(IAP_COUNT_RESOURCE_ID, 1);
  _playerInventoryService->AddQuantity(IAP_LTV_RESOURCE_ID, Cents(usd));
  return usd;
}

// The old amount stays where it is.
void IAPPersistantData::PatchIapResources() {
  // The old key is kept, so this check stops a later start from putting the old amount over the
  // new one. An old 12.50 becomes 1250 cents once, and is then left alone.
  if (_playerInventoryService->GetQuantity(IAP_LTV_RESOURCE_ID) > 0) return;
  const float usd = _dataCache->GetFloat(IAP_TOTAL_AMOUNT_KEY);
  if (usd > 0) SetIapLtv(usd);
}

void IAPPersistantData::DeleteData() {
  // The old amount has to go too, or PatchIapResources would bring it back at the next start.
  for (const char* key : {IAP_TOTAL_AMOUNT_KEY, IAP_IN_PROGRESS_CACHE_KEY, IAP_COLLECTED_CACHE_KEY}) {
    _dataCache->DeleteKey(key);
  }
  _playerInventoryService->DeleteResource(IAP_LTV_RESOURCE_ID);
  _playerInventoryService->DeleteResource(IAP_COUNT_RESOURCE_ID);
  // Emptied in memory as well, or the next Save would write the old records again.
  _iapInProgress->clear();
  _collected->clear();
}

}  // namespace vantor
