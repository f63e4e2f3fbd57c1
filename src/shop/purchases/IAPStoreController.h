#pragma once

#include "engine/base/Event.h"
#include "shop/purchases/IAPConfig.h"
#include "shop/purchases/IAPPurchaseData.h"
#include "shop/purchases/IStore.h"

namespace vantor {

class IAPEvents;
class IPurchasingComplianceAccessor;

// The game's only contact with the store.
class IAPStoreController : public engine::Shared, public IStoreListener {
 public:
  static constexpr const char* kEmitter = "IAPService";
  IAPStoreController(engine::Ptr<IAPConfig> config, engine::Ptr<IAPEvents> events,
                     engine::Ptr<IPurchasingComplianceAccessor> compliance);

  // Tries again and again until the store answers.
  void InitializePurchasing();
  void Dispose() { _isDisposed = true; }
  bool IsInitialized() const { return _isInitialized; }

  // None while the store can't sell anything.
  const StoreProduct* TryGetProduct(std::string_view productId) const;
  bool IsProductAvailable(std::string_view productId) const {
    const StoreProduct* product = TryGetProduct(productId);
    return product != nullptr && product->availableToPurchase;
  }
  // What the store says of it, whether or not it can be bought now.
  const ProductMetadata* GetProductMetaData(std::string_view productId) const;

  void PurchaseProduct(const std::string& productId) { IStore::Current()->InitiatePurchase(productId); }
  // A payment that the store still has is processed first, and confirmed only when that succeeds.
  void ConfirmPendingPurchase(const std::string& productId);
  engine::Task<RestoreResponse> RestorePurchase();

  engine::Event<void()> OnInitializationSuccess;
  // Somebody who has made sure that the payment can't get lost says that it is taken. Otherwise the store keeps it.
  engine::Event<void(const StoreProduct&, bool& isTaken)> OnPurchaseSuccess;
  engine::Event<void(const StoreProduct&, const PurchaseFailureDescription&)> OnPurchaseFailedWithDescription;

 private:
  void OnInitialized() override;
  void OnInitializeFailed(InitializationFailureReason reason, const std::string& message) override;
  PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) override;
  void OnPurchaseFailed(const StoreProduct& product, const PurchaseFailureDescription& failure) override {
    OnPurchaseFailedWithDescription.Raise(product, failure);
  }
  engine::Task<> InitializeLater();

  const engine::Ptr<IAPConfig> _config;
  const engine::Ptr<IAPEvents> _events;
  const engine::Ptr<IPurchasingComplianceAccessor> _compliance;
  bool _isInitialized = false, _isDisposed = false;
};

}  // namespace vantor
