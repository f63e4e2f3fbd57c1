#pragma once

#include "shop/purchases/IAPConfig.h"
#include "shop/purchases/IAPPurchaseData.h"

namespace vantor {

class ADateService;
class IAPAnalytics;
class IAPDeviseConverter;
class IAPEvents;
class IAPPersistantData;
class IAPStoreController;
class IPurchasingComplianceController;
struct PurchaseFailureDescription;
struct StoreProduct;

// Runs every purchase from the moment when players see the product to that when they have the goods. What is paid is on
// the disk before the store may forget it, and waits there until somebody has handed out the goods.
class IAPPurchaseController : public engine::Shared {
 public:
  using Purchase = engine::Ptr<IAPPurchaseData>;
  struct Parts {
    engine::Ptr<IAPConfig> config;
    engine::Ptr<IAPDeviseConverter> deviseConverter;
    engine::Ptr<IAPEvents> events;
    engine::Ptr<IAPPersistantData> persistantData;
    engine::Ptr<IAPStoreController> storeController;
    engine::Ptr<IAPAnalytics> analytics;
    engine::Ptr<IPurchasingComplianceController> compliance;
    engine::Ref<ADateService> onlineDate;
  };
  explicit IAPPurchaseController(Parts parts);
  // Whoever waits for a purchase hears that it failed.
  void Dispose();

  // Players see the product. None while the store doesn't know it.
  Purchase InitiatePurchase(const std::string& productId, const TransactionContext& context);
  // How it ended, for which the answered record counts, not the given one. One purchase at a time; what doesn't go is
  // answered as a failure.
  engine::Task<Purchase> PurchaseProduct(Purchase purchase);
  // False when the goods of this payment have been handed out before.
  bool MarkPurchaseAsCollected(Purchase purchase);
  // Paid ones whose goods nobody has handed out yet, the last one first.
  IAPPurchases ProcessPendingPurchases();
  engine::Task<RestoreResponse> RestorePurchases();

 private:
  void OnReceiptReceivedFromStore(const StoreProduct& product, bool& isTaken);
  void OnStorePurchaseFailed(const StoreProduct& product, const PurchaseFailureDescription& failure);

  Purchase NewPurchase(const std::string& productId, const TransactionContext& context = TransactionContext()) const;
  // None when nothing stands in the way.
  std::optional<std::pair<int, std::string>> FindObstacle(const IAPPurchaseData& purchase) const;
  Purchase CompletePurchase(const Purchase& purchase);
  Purchase FailPurchase(const Purchase& purchase, int errorCode, const std::string& message);
  void TellFailure(const Purchase& purchase, int errorCode, const std::string& message);
  bool IsInProgress(const IAPPurchaseData& purchase) const {
    return _purchaseInProgress && _purchaseInProgress->IsSame(purchase);
  }
  void ResolvePurchase(const Purchase& purchase);

  const Parts _parts;
  // The one that waits for the store.
  Purchase _purchaseInProgress;
  engine::TaskCompletionSource<Purchase> _purchaseTcs;
  engine::Task<RestoreResponse> _restoreTask;  // the store is asked until it has answered once
};

}  // namespace vantor
