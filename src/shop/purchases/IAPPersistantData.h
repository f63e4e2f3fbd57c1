#pragma once

#include "shop/purchases/IAPPurchaseData.h"

namespace vantor {

class DataCache;
class PlayerInventoryService;
struct StoreProduct;

// What outlasts a start: purchases that the store works on or whose goods the player hasn't got yet, the payments whose
// goods he has, and what he has spent in all. Everything is on the disk when a change returns, together with what else
// is SavedTogether.
class IAPPersistantData : public engine::Shared {
 public:
  static constexpr const char* IAP_IN_PROGRESS_CACHE_KEY = "IAP_IN_PROGRESS_CACHE_KEY";
  static constexpr const char* IAP_COLLECTED_CACHE_KEY = "IAP_COLLECTED_CACHE_KEY";
  static constexpr const char* IAP_TOTAL_AMOUNT_KEY = "IAP_TOTAL_AMOUNT";  // of earlier versions, in US dollars
  static constexpr const char* IAP_LTV_RESOURCE_ID = "iap.ltv";            // in US cents
  static constexpr const char* IAP_COUNT_RESOURCE_ID = "iap.count";

  IAPPersistantData(engine::Ref<DataCache> dataCache, engine::Ref<PlayerInventoryService> playerInventoryService);

  const IAPPurchases& GetInProgress() const { return *_iapInProgress; }
  engine::Ptr<IAPPurchaseData> GetExistingInProgress(const IAPPurchaseData& purchase) const;
  // The one that the payment was for: the last of those that still wait for one, unless it was delivered before.
  engine::Ptr<IAPPurchaseData> GetInProgressByPurchasedProduct(const StoreProduct& product) const;
  // A copy takes the place of what is there of the same funnel.
  void SetInProgress(const IAPPurchaseData& purchase);
  void RemoveInProgress(const std::string& funnelId);

  // Nobody gets the goods of a payment twice, however often a store delivers it: false for the second time.
  bool Collect(const IAPPurchaseData& purchase);
  bool IsCollected(const std::string& transactionId) const;
  // Whether the payment is on the disk now. That may be full.
  bool EnsureSaved(const std::string& transactionId);

  // In US dollars.
  float GetIapLtv() const;
  float SetIapLtv(float usd);
  float RecordPurchase(float usd);  // one purchase more

  void DeleteData();

 private:
  void PatchIapResources();
  void Save();

  const engine::Ref<DataCache> _dataCache;
  const engine::Ref<PlayerInventoryService> _playerInventoryService;
  std::shared_ptr<IAPPurchases> _iapInProgress;
  std::shared_ptr<std::vector<std::string>> _collected;  // ids of transactions
};

}  // namespace vantor
