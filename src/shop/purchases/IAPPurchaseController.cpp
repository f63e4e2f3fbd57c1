/*
 * Leads a purchase from the player's wish to the handing out of its goods. InitiatePurchase
 * prepares a record, and PurchaseProduct checks it, stores it, asks the store and waits. The
 * answer comes through the two store handlers, which end in CompletePurchase or FailPurchase, and
 * these wake the waiting caller through ResolvePurchase. Only one purchase waits at a time, held
 * in _purchaseInProgress with _purchaseTcs. Payments that nobody waits for are finished from the
 * stored records or announced as restored, and MarkPurchaseAsCollected closes a completed
 * purchase.
 */
#include "shop/purchases/IAPPurchaseController.h"

#include <ranges>

#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "framework/storage/SavedTogether.h"
#include "framework/time/ADateService.h"
#include "shop/purchases/IAPAnalytics.h"
#include "shop/purchases/IAPDeviseConverter.h"
#include "shop/purchases/IAPEvents.h"
#include "shop/purchases/IAPStoreController.h"
#include "shop/purchases/PurchasingCompliance.h"

namespace vantor {

using engine::Format;
using engine::Task;
using Purchase = IAPPurchaseController::Purchase;

namespace {

constexpr const char* kEmitter = IAPStoreController::kEmitter;

void TakePrice(IAPPurchaseData& purchase, const ProductMetadata& metadata, std::optional<float> usd) {
  purchase.currencyCode = metadata.isoCurrencyCode;
  purchase.localizedPrice = metadata.localizedPrice;
  // Without a rate the amount stays as it was, so a value worked out earlier isn't lost.
  if (usd) purchase.amountInUsd = *usd;
}

}  // namespace

IAPPurchaseController::IAPPurchaseController(Parts parts) : _parts(std::move(parts)) {
  _parts.storeController->OnPurchaseSuccess.Add(this, &IAPPurchaseController::OnReceiptReceivedFromStore);
  _parts.storeController->OnPurchaseFailedWithDescription.Add(this, &IAPPurchaseController::OnStorePurchaseFailed);
  // Finishes what an earlier start stored with a receipt but didn't complete. The returned list
  // isn't needed here.
  ProcessPendingPurchases();
}

void IAPPurchaseController::Dispose() {
  _parts.storeController->OnPurchaseSuccess.Remove(this, &IAPPurchaseController::OnReceiptReceivedFromStore);
  _parts.storeController->OnPurchaseFailedWithDescription.Remove(this, &IAPPurchaseController::OnStorePurchaseFailed);
  if (!_purchaseInProgress) return;
  // The stored record stays: the store may still answer, and then the next start hears of it.
  const Purchase abandoned = engine::New<IAPPurchaseData>(*_purchaseInProgress);
  abandoned->status = IAPStatus::Failure;
  abandoned->response = {.details = "The service was reset", .errorCode = IAPErrorCodes::NATIVE_PURCHASE_FAILED};
  // Not FailPurchase, which would remove the stored record.
  ResolvePurchase(abandoned);
}

Purchase IAPPurchaseController::NewPurchase(const std::string& productId, const TransactionContext& context) const {
  const auto purchase = engine::New<IAPPurchaseData>();
  purchase->productId = productId;
  // Both reporting values are fixed when the purchase is made, and its revenue event later carries
  // these, not those that the config has by then.
  purchase->s2sAdjustRevenue = _parts.config->S2sAdjustRevenue();
  purchase->revenueMultiplierAdjustFirebase = _parts.config->RevenueMultiplierAdjustFirebase();
  purchase->context = context;
  return purchase;
}

// --- what players ask for ---

Purchase IAPPurchaseController::InitiatePurchase(const std::string& productId, const TransactionContext& context) {
  const ProductMetadata* metadata = _parts.storeController->GetProductMetaData(productId);
  // PurchaseProduct accepts this null and turns it into a reported failure.
  if (metadata == nullptr) return nullptr;
  Purchase purchase = NewPurchase(productId, context);
  const auto price = static_cast<float>(metadata->localizedPrice);
  // Minus one marks an unknown dollar value. CompletePurchase raises it to zero before adding it
  // to what was spent.
  TakePrice(*purchase, *metadata,
            _parts.deviseConverter->TryGetValueInUsd(price, metadata->isoCurrencyCode).value_or(-1.0f));
  purchase->status = IAPStatus::Created;
  // A stored record of the same purchase takes over with its status and response, so a payment
  // already made isn't forgotten.
  if (Purchase stored = _parts.persistantData->GetExistingInProgress(*purchase)) purchase = std::move(stored);
  if (!purchase->IsCompleted()) _parts.analytics->SendPurchaseAnalytics(*purchase);  // its revenue is told already
  return purchase;
}

Task<Purchase> IAPPurchaseController::PurchaseProduct(Purchase purchase) {
  // The caller gets a failed purchase instead of null, and analytics hear of it, but
  // PurchaseFailed isn't raised.
  if (!purchase) {
    purchase = NewPurchase("unknown", TransactionContext("unknown"));
    purchase->currencyCode = "XX";
    purchase->status = IAPStatus::Failure;
    purchase->response = {.details = "Called PurchaseProduct with a null purchaseData",
                          .errorCode = IAPErrorCodes::IMPLEMENTATION_ERROR};
    _parts.analytics->SendPurchaseAnalytics(*purchase);
    co_return purchase;
  }
  if (IsInProgress(*purchase)) {  // that one goes on, and whoever waits for it
    // TellFailure writes the failure into the purchase it gets, so it is given a copy. The one in
    // progress keeps its status.
    purchase = engine::New<IAPPurchaseData>(*purchase);
    TellFailure(purchase, IAPErrorCodes::ALREADY_IN_PROGRESS, "There is already an IAP in progress");
    co_return purchase;
  }

  // An earlier payment may have been for this very purchase.
  _parts.storeController->ConfirmPendingPurchase(purchase->productId);
  purchase->iapAttemptId = Format("{0}_{1}", _parts.onlineDate->TimestampSecondsUtc(), engine::NewUuid());
  // Looked up only after the confirmation, which may have changed the stored record.
  if (Purchase stored = _parts.persistantData->GetExistingInProgress(*purchase)) purchase = std::move(stored);
  if (purchase->IsCompleted()) co_return purchase;
  // The payment is there already, so the purchase is finished without asking the store for money
  // again.
  if (purchase->HasReceipt()) co_return CompletePurchase(purchase);

  purchase->status = IAPStatus::Triggered;
  purchase->response.reset();  // of an attempt that failed
  _parts.analytics->SendPurchaseAnalytics(*purchase);
  // Checked before anything is stored or _purchaseInProgress is set, so a refusal leaves another
  // running purchase untouched.
  if (const auto obstacle = FindObstacle(*purchase)) {
    co_return FailPurchase(purchase, obstacle->first, obstacle->second);
  }
  purchase->status = IAPStatus::Started;
  // Stored before the store is asked, so that a payment can still be matched to this record if the
  // game stops in between.
  _parts.persistantData->SetInProgress(*purchase);
  _purchaseInProgress = purchase;
  _purchaseTcs = {};
  // Taken before the listeners and the store are called. If the answer came within that call, a
  // following purchase could already have replaced _purchaseTcs.
  const Task<Purchase> result = _purchaseTcs.GetTask();
  _parts.analytics->SendPurchaseAnalytics(*purchase);
  _parts.events->PurchaseStarted.Raise(purchase);
  _parts.storeController->PurchaseProduct(purchase->productId);
  co_return co_await result;
}

// Gives the first reason that applies, or none when the store may be asked. The product is looked
// up only once the store controller is initialized.
std::optional<std::pair<int, std::string>> IAPPurchaseController::FindObstacle(const IAPPurchaseData& purchase) const {
  using Codes = IAPErrorCodes;
  if (!_parts.compliance->IsPurchasingAllowed()) {
    return {{Codes::BILLING_NOT_ALLOWED, "Billing is not allowed: " + _parts.compliance->GetComplianceMessage()}};
  }
  if (!_parts.storeController->IsInitialized()) {
    return {{Codes::NOT_INITIALIZED, "PurchaseProductId failed, the IAPController is not initialized"}};
  }
  const StoreProduct* product = _parts.storeController->TryGetProduct(purchase.productId);
  if (product == nullptr) {
    return {{Codes::PRODUCT_NOT_REGISTERED_PURCHASE, "Tried to purchase a not registered IAPProduct"}};
  }
  if (!product->availableToPurchase) {
    return {{Codes::PRODUCT_NOT_AVAILABLE, "Product either not found or not available for purchase"}};
  }
  // Stops a different purchase, as PurchaseProduct has already dealt with the same one. A second
  // would replace _purchaseTcs, and the first caller would never be answered.
  if (_purchaseInProgress) return {{Codes::ALREADY_IN_PROGRESS, "There is already an IAP in progress"}};
  return std::nullopt;
}

// --- what the store says ---

void IAPPurchaseController::OnReceiptReceivedFromStore(const StoreProduct& product, bool& isTaken) {
  IAPPersistantData& data = *_parts.persistantData;
  Purchase purchase = data.GetInProgressByPurchasedProduct(product);
  // A store may deliver a payment again. One that is collected or completed is neither counted nor
  // reported a second time.
  const bool isKnown = data.IsCollected(product.transactionId) || (purchase && purchase->IsCompleted());
  if (!isKnown) {
    // Worked out before CompletePurchase, which clears _purchaseInProgress and would make an
    // awaited purchase look like an old one. It is false without a record, as CompletePurchase
    // announces a restored purchase itself.
    const bool isOfEarlierStart = purchase && !IsInProgress(*purchase);
    if (!purchase) {
      purchase = NewPurchase(product.id);
      purchase->Response().isRestoredPurchase = true;
    }
    const ProductMetadata& metadata = product.metadata;
    const auto price = static_cast<float>(metadata.localizedPrice);
    TakePrice(*purchase, metadata, _parts.deviseConverter->TryGetValueInUsd(price, metadata.isoCurrencyCode));
    purchase->status = IAPStatus::SuccessPayment;
    purchase->Response().receipt = product.receipt;
    purchase->Response().transactionId = product.transactionId;
    // The receipt is stored before the purchase is completed. If the game stops here,
    // ProcessPendingPurchases finds it at the next start and finishes it.
    data.SetInProgress(*purchase);
    _parts.analytics->SendPurchaseAnalytics(*purchase);
    CompletePurchase(purchase);
    if (isOfEarlierStart) _parts.events->RestoredProduct.Raise(purchase);  // nobody waits for it any more
  }
  // Also asked for a known payment, as an earlier delivery may not have reached the disk. It is
  // true only if the transaction id is found there.
  isTaken = data.EnsureSaved(product.transactionId);
}

// The record is looked up by product id without a receipt, which leads to the last one still
// unpaid. A failure without such a record is only logged.
void IAPPurchaseController::OnStorePurchaseFailed(const StoreProduct& product,
                                                  const PurchaseFailureDescription& failure) {
  // What failed has no payment.
  const Purchase purchase = _parts.persistantData->GetInProgressByPurchasedProduct({.id = product.id});
  if (!purchase) {
    return ZelLog::Error(kEmitter, "Purchase failed but no pending purchase was found for this product");
  }
  const IAPProduct* sold = _parts.config->GetProductById(purchase->productId);
  // A duplicate transaction of a non-consumable means that the player owns it already. Such a
  // purchase is completed rather than failed, unless its goods were collected.
  const bool isBought = failure.reason == PurchaseFailureReason::DuplicateTransaction && sold != nullptr &&
                        sold->Type() == ProductType::NonConsumable;
  if (isBought) {
    const std::string details = "User already bought natively";
    if (_parts.persistantData->IsCollected(product.transactionId)) {  // and has the goods
      FailPurchase(purchase, IAPErrorCodes::ALREADY_BOUGHT_NATIVELY, details);
      return;
    }
    // Marked as restored so that CompletePurchase doesn't count the money again. The error code
    // stays in the response although the purchase succeeds.
    purchase->response = {.transactionId = product.transactionId,
                          .isRestoredPurchase = true,
                          .details = details,
                          .errorCode = IAPErrorCodes::ALREADY_BOUGHT_NATIVELY};
    CompletePurchase(purchase);
    return;
  }
  const std::string message = Format("[{0}] {1}", engine::EnumText(failure.reason), failure.message);
  _parts.compliance->CheckFailureMessageForCompliance(message);
  const bool isCancelled = failure.reason == PurchaseFailureReason::UserCancelled;
  FailPurchase(purchase, isCancelled ? IAPErrorCodes::USER_CANCELLED : IAPErrorCodes::NATIVE_PURCHASE_FAILED, message);
}

// --- the end of a purchase ---

Purchase IAPPurchaseController::CompletePurchase(const Purchase& purchase) {
  IAPPurchaseResponse& response = purchase->Response();
  // Only what is bought for good is restored. Of anything else the record was lost, such as on a full disk.
  const IAPProduct* sold = _parts.config->GetProductById(purchase->productId);
  // A restored non-consumable isn't counted, nor is a restored product that the config doesn't
  // know. A restored consumable is, and so is whatever the player has just bought.
  const bool isCounted = !response.isRestoredPurchase || (sold != nullptr && sold->Type() == ProductType::Consumable);
  {
    const SavedTogether save;  // or the next start would count it again
    response.orderId = IStore::Current()->GetOrderId(response.receipt);
    purchase->status = IAPStatus::Completed;
    if (isCounted) _parts.persistantData->RecordPurchase(std::max(purchase->amountInUsd, 0.0f));
    // Comes after the order id and the status are set, because a copy is stored.
    _parts.persistantData->SetInProgress(*purchase);
  }
  // Sent after RecordPurchase, since the revenue event reads the total spent.
  _parts.analytics->SendPurchaseAnalytics(*purchase);
  // Whoever waits for it hands out the goods himself.
  if (response.isRestoredPurchase && !IsInProgress(*purchase)) _parts.events->RestoredProduct.Raise(purchase);
  _parts.events->PurchaseSucceeded.Raise(purchase);
  // Comes last, so that listeners have heard of the success before the waiting caller goes on.
  ResolvePurchase(purchase);
  return purchase;
}

Purchase IAPPurchaseController::FailPurchase(const Purchase& purchase, int errorCode, const std::string& message) {
  // Without a payment there is nothing to resume, so the record goes before listeners are told.
  _parts.persistantData->RemoveInProgress(purchase->context.FunnelId());
  TellFailure(purchase, errorCode, message);
  ResolvePurchase(purchase);
  return purchase;
}

// Neither removes the stored record nor wakes the waiting caller. PurchaseProduct relies on this
// when it refuses a second call for a running purchase.
void IAPPurchaseController::TellFailure(const Purchase& purchase, int errorCode, const std::string& message) {
  ZelLog::Error(kEmitter, Format("[Purchase Failed for {0}] {1}", purchase->productId, message));
  purchase->status = IAPStatus::Failure;
  purchase->Response().details = message;
  purchase->Response().errorCode = errorCode;
  _parts.analytics->SendPurchaseAnalytics(*purchase);
  _parts.events->PurchaseFailed.Raise(purchase);
}

void IAPPurchaseController::ResolvePurchase(const Purchase& purchase) {
  // A purchase may end without anyone waiting, such as one stopped by an obstacle or delivered
  // from an earlier start.
  if (!IsInProgress(*purchase)) return;
  // Cleared before the result is set, as the waiting caller may start its next purchase right away
  // and FindObstacle would refuse it.
  _purchaseInProgress = nullptr;
  _purchaseTcs.TrySetResult(purchase);
}

// --- the goods ---

bool IAPPurchaseController::MarkPurchaseAsCollected(Purchase purchase) {
  if (!purchase->IsCompleted()) {
    ZelLog::Error(kEmitter, Format("The purchase of {0} isn't completed and can't be collected", purchase->productId));
    return false;
  }
  // Must come before the status changes, because Collect takes a purchase marked Collected for one
  // whose goods were handed out. On false the caller must not hand them out again.
  const bool isFirst = _parts.persistantData->Collect(*purchase);
  purchase->status = IAPStatus::Collected;
  if (isFirst) _parts.analytics->SendPurchaseAnalytics(*purchase);
  return isFirst;
}

IAPPurchases IAPPurchaseController::ProcessPendingPurchases() {
  const IAPPurchases stored = _parts.persistantData->GetInProgress();  // which changes on the way
  IAPPurchases pending;
  // The newest comes first: stored A and B are returned as B and A.
  for (const Purchase& purchase : stored | std::views::reverse) {
    if (!purchase->IsCompleted()) {
      // Without a receipt the store hasn't answered yet, so the record stays and isn't returned.
      if (!purchase->HasReceipt()) continue;
      purchase->Response().isRecoveredPurchase = true;
      CompletePurchase(purchase);
    }
    // Completed records are returned at each call until their goods are collected, as Collect is
    // what removes them.
    pending.push_back(purchase);
  }
  return pending;
}

Task<RestoreResponse> IAPPurchaseController::RestorePurchases() {
  _parts.events->RestoreStarted.Raise();
  // Calls made while a restore runs share its task. After a success the task is kept, so later
  // calls don't ask the store again but still go through the pending purchases.
  if (!_restoreTask) _restoreTask = _parts.storeController->RestorePurchase();
  RestoreResponse response = co_await _restoreTask;
  if (response.Success()) {
    // Replaces the list of the response with the purchases whose goods are still due.
    response.purchasesData = ProcessPendingPurchases();
    _parts.events->RestoreSucceeded.Raise(response.purchasesData);
  } else {
    _restoreTask = {};  // the store may be there the next time
    _parts.events->RestoreFailed.Raise(response.error);
  }
  co_return response;
}

}  // namespace vantor
