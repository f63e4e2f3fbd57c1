#pragma once

#include "core/services/Service.h"
#include "shop/purchases/IAPConfig.h"
#include "shop/purchases/IAPEvents.h"
#include "shop/purchases/IStore.h"

namespace vantor {

class IAPManagerDebug;
class IAPPersistantData;
class IAPPurchaseController;
class IAPStoreController;

// Everything that the game sells for money.
//
//   _purchase = _iap->InitiatePurchase(productId, context);  // players see it
//   ...
//   const auto purchase = co_await _iap->PurchaseProduct(_purchase);
//   if (purchase->IsCompleted()) {
//     const SavedTogether save;
//     if (_iap->MarkPurchaseAsCollected(purchase)) HandOut(purchase);
//   }
//
// A game that ends before that finds the purchase among ProcessPendingPurchases at its next start; what the store
// delivers while nobody waits for it comes with Events()->RestoredProduct. Both are collected in the same way.
class IAPService : public engine::Shared,
                   public IService,
                   public IServiceWithDependencies,
                   public IInitSensitiveService {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  // Ends before the store has answered: products and prices come later.
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  const engine::Ptr<IAPEvents>& Events() const { return _events; }

  // --- products ---

  const std::vector<IAPProduct>& IapProducts() const { return _config->Products(); }
  const IAPProduct* GetProductById(std::string_view productId) const { return _config->GetProductById(productId); }
  bool IsProductAvailable(std::string_view productId) const;
  // None, an empty text and NaN for what the store doesn't know, or not yet.
  const ProductMetadata* GetProductMetaData(std::string_view productId) const;
  std::string GetLocalizedPriceString(std::string_view productId) const;
  float GetLocalizedPrice(std::string_view productId) const;

  // --- purchases, see IAPPurchaseController ---

  engine::Ptr<IAPPurchaseData> InitiatePurchase(const std::string& productId, const TransactionContext& context);
  engine::Task<engine::Ptr<IAPPurchaseData>> PurchaseProduct(engine::Ptr<IAPPurchaseData> purchase);
  bool MarkPurchaseAsCollected(engine::Ptr<IAPPurchaseData> purchase);
  IAPPurchases GetPendingPurchases() const;  // also those that aren't paid yet
  IAPPurchases ProcessPendingPurchases();
  engine::Task<RestoreResponse> RestorePurchases();

  // --- what the player has spent in all, in US dollars ---

  float GetIapLtv() const;
  float SetIapLtv(float usd);
  float IncreaseIapLtv(float usd);  // by one purchase more
  void DeleteData();

 private:
  engine::Ptr<IAPConfig> _config;
  engine::Ptr<IAPEvents> _events;
  engine::Ptr<IAPPersistantData> _persistantData;
  engine::Ptr<IAPStoreController> _storeController;
  engine::Ptr<IAPPurchaseController> _purchaseController;
  engine::Ref<IAPManagerDebug> _debug;
};

}  // namespace vantor
