/*
 * Stands between the shop code and the store in use: it starts the store with the configured
 * products, starts it again after a failure, answers questions about products and passes payments
 * on. The store calls back through the IStoreListener methods, and the outcome leaves as events. A
 * payment reaches ProcessPurchase either straight from the store or through
 * ConfirmPendingPurchase, and both ways an OnPurchaseSuccess handler decides its fate. Until
 * OnInitialized has run, product queries answer null.
 */
#include "shop/purchases/IAPStoreController.h"

#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/system/Device.h"
#include "shop/purchases/IAPEvents.h"
#include "shop/purchases/PurchasingCompliance.h"

namespace vantor {

IAPStoreController::IAPStoreController(engine::Ptr<IAPConfig> config, engine::Ptr<IAPEvents> events,
                                       engine::Ptr<IPurchasingComplianceAccessor> compliance)
    : _config(std::move(config)), _events(std::move(events)), _compliance(std::move(compliance)) {}

// --- the start ---

void IAPStoreController::InitializePurchasing() {
  // With an empty product list nothing is started, so neither callback comes and no retry gets
  // scheduled.
  if (!_config->Products().empty()) IStore::Current()->Initialize(_config->Products(), this);
}

void IAPStoreController::OnInitialized() {
  _isInitialized = true;
  OnInitializationSuccess.Raise();
}

void IAPStoreController::OnInitializeFailed(InitializationFailureReason reason, const std::string& message) {
  ZelLog::Error(kEmitter,
                engine::Format("The store can't be initialised: {0}. {1}", engine::EnumText(reason), message));
  _events->ControllerInitializeFailure.Raise(engine::EnumText(reason));
  InitializeLater().Forget();
}

engine::Task<> IAPStoreController::InitializeLater() {
  co_await engine::RealSeconds(_config->RetryFetchProductsInterval());
  // Dispose doesn't end the wait, so the flag is read after it. Another failure comes back here
  // through OnInitializeFailed.
  if (!_isDisposed) InitializePurchasing();
}

// --- products ---

const StoreProduct* IAPStoreController::TryGetProduct(std::string_view productId) const {
  const engine::Ptr<IStore>& store = IStore::Current();
  const bool isOpen = _isInitialized && _compliance->IsPurchasingAllowed() && store->IsReachable();
  return isOpen ? store->FindProduct(productId) : nullptr;
}

const ProductMetadata* IAPStoreController::GetProductMetaData(std::string_view productId) const {
  if (!_isInitialized) return nullptr;
  // The result points into the store's own product, so it lasts no longer than what FindProduct
  // returned.
  if (const StoreProduct* product = IStore::Current()->FindProduct(productId)) return &product->metadata;
  ZelLog::Error(kEmitter, engine::Format("No product with id {0} found", productId));
  return nullptr;
}

// --- payments ---

PurchaseProcessingResult IAPStoreController::ProcessPurchase(const StoreProduct& product) {
  // Handlers set this by reference. With no handler it stays false and the payment remains
  // Pending.
  bool isTaken = false;
  OnPurchaseSuccess.Raise(product, isTaken);
  if (isTaken) return PurchaseProcessingResult::Complete;
  ZelLog::Error(kEmitter, "Had an error when processing the purchase : " + product.id);
  return PurchaseProcessingResult::Pending;
}

void IAPStoreController::ConfirmPendingPurchase(const std::string& productId) {
  const StoreProduct* found = TryGetProduct(productId);
  if (found == nullptr || found->transactionId.empty()) return;
  const StoreProduct product = *found;  // the store may go on meanwhile
  if (ProcessPurchase(product) == PurchaseProcessingResult::Complete) {
    // When the store itself calls ProcessPurchase it acts on the result. Here the call came from
    // this side, so Complete has to be passed on by hand.
    IStore::Current()->ConfirmPendingPurchase(productId);
  }
}

engine::Task<RestoreResponse> IAPStoreController::RestorePurchase() {
  if (!_isInitialized) co_return RestoreResponse::NotInitialized;
  if (engine::Device::Current().platform != "iOS") co_return RestoreResponse::NotSupported;
  if (!IStore::Current()->IsReachable()) co_return RestoreResponse::NoConnection;
  co_return RestoreResponse{co_await IStore::Current()->RestoreTransactions(), {}};
}

}  // namespace vantor
