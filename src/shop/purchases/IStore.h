#pragma once

#include <optional>

#include "engine/base/Task.h"
#include "shop/purchases/IAPProduct.h"

// What the game needs of the store of its platform. Everything happens on the main thread.
namespace vantor {

ENGINE_ENUM(InitializationFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown);
ENGINE_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid,
            UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown);
// What becomes of a payment that was delivered: the store forgets it, or delivers it again.
ENGINE_ENUM(PurchaseProcessingResult, Complete, Pending);

struct ProductMetadata {
  std::string localizedPriceString;  // as players see it, with its currency
  std::string isoCurrencyCode;
  double localizedPrice = 0;
};

struct StoreProduct {
  std::string id;
  ProductMetadata metadata;
  bool availableToPurchase = true;
  // Of its last payment, as long as that isn't confirmed. With the failure DuplicateTransaction, of the one before.
  std::string receipt, transactionId;
};

struct PurchaseFailureDescription {
  PurchaseFailureReason reason = PurchaseFailureReason::Unknown;
  std::string message;
};

class IStoreListener {
 public:
  virtual void OnInitialized() = 0;
  virtual void OnInitializeFailed(InitializationFailureReason reason, const std::string& message) = 0;
  virtual PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) = 0;
  virtual void OnPurchaseFailed(const StoreProduct& product, const PurchaseFailureDescription& failure) = 0;

 protected:
  ~IStoreListener() = default;
};

class IStore : public engine::Shared {
 public:
  // The one in use: the test store, unless somebody has another.
  static const engine::Ptr<IStore>& Current();
  static void Use(engine::Ptr<IStore> store);

  virtual bool IsReachable() const = 0;
  // The listener hears how it ended, and of all payments from then on: first of those that weren't confirmed yet.
  virtual void Initialize(std::vector<IAPProduct> products, engine::Ref<IStoreListener> listener) = 0;
  // None for what isn't sold. Good until the store goes on.
  virtual const StoreProduct* FindProduct(std::string_view productId) const = 0;
  // Asks the player for the money.
  virtual void InitiatePurchase(const std::string& productId) = 0;
  virtual void ConfirmPendingPurchase(const std::string& productId) = 0;
  // Delivers everything that the player has bought for good once more. Answers why it failed, or nothing.
  virtual engine::Task<std::string> RestoreTransactions() = 0;
  virtual std::string GetOrderId(const std::string& receipt) const = 0;
};

}  // namespace vantor
