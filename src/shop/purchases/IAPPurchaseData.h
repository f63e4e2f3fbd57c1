#pragma once

#include "engine/base/Shared.h"
#include "inventory/resources/TransactionContext.h"

namespace vantor {

class IAPConfig;

// Stored as these numbers.
ENGINE_ENUM(IAPStatus,
            None = -1,      // a payment that the game didn't ask for, until it is written down
            Created = 0,    // players see the product
            Triggered = 1,  // asked for
            Started = 2,    // the store works
            Failure = 3,
            SuccessPayment = 6,  // paid
            Completed = 8,       // recorded; the goods can be handed out
            Collected = 9);      // they have been

struct IAPErrorCodes {
  static constexpr int NO_ERROR = 0;
  static constexpr int IMPLEMENTATION_ERROR = 1;
  static constexpr int ALREADY_IN_PROGRESS = 500;
  static constexpr int NOT_INITIALIZED = 600;
  static constexpr int BILLING_NOT_ALLOWED = 601;
  static constexpr int PRODUCT_NOT_AVAILABLE = 700;
  static constexpr int PRODUCT_NOT_REGISTERED_PURCHASE = 702;
  static constexpr int ALREADY_BOUGHT_NATIVELY = 801;
  static constexpr int USER_CANCELLED = 900;
  static constexpr int NATIVE_PURCHASE_FAILED = 950;
};

// What the store said.
struct IAPPurchaseResponse {
  static void Describe(engine::TypeBuilder& type);
  void AppendTrackingData(AnalyticsContext& parameters) const;

  std::string receipt, orderId, transactionId;
  bool isRestoredPurchase = false;   // the store delivered what no stored purchase had asked for
  bool isRecoveredPurchase = false;  // completed from what was stored
  std::string details;
  int errorCode = IAPErrorCodes::NO_ERROR;
};

// One purchase for money, from the moment when players see the product to that when they have the goods.
class IAPPurchaseData : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The money is there, whatever else is still to do.
  bool IsPaid() const { return status > IAPStatus::Failure || HasReceipt(); }
  bool HasReceipt() const { return response && !response->receipt.empty(); }
  // It has succeeded: whoever asked for it hands out the goods.
  bool IsCompleted() const { return status >= IAPStatus::Completed; }
  // Of the same product, in one flow.
  bool IsSame(const IAPPurchaseData& other) const {
    return productId == other.productId && context.IsSame(other.context);
  }
  std::string ToString() const;
  void AppendTrackingData(AnalyticsContext& parameters, const IAPConfig& config) const;
  IAPPurchaseResponse& Response() { return response ? *response : response.emplace(); }

  std::string productId;
  std::string currencyCode;
  double localizedPrice = 0;
  float amountInUsd = 0;  // -1 when the currency has no rate
  bool s2sAdjustRevenue = false;
  std::string iapAttemptId;
  float revenueMultiplierAdjustFirebase = 1;
  IAPStatus status = IAPStatus::None;
  TransactionContext context;
  std::optional<IAPPurchaseResponse> response;
};

using IAPPurchases = std::vector<engine::Ptr<IAPPurchaseData>>;

// How asking the store for all earlier purchases ended.
struct RestoreResponse {
  static const RestoreResponse NotInitialized, NoConnection, NotSupported;
  bool Success() const { return error.empty(); }

  std::string error;
  IAPPurchases purchasesData;
};

}  // namespace vantor
