/*
 * Puts the purchase system together when the service starts and passes the calls of the game on to
 * its parts. AsyncInit creates the stored data, the store controller and the purchase controller
 * over one shared config and one events object, and then opens the store. Product questions go to
 * the store controller, purchases to the purchase controller, sums and stored records to the
 * persistent data. These calls need a successful AsyncInit before them, as they use the parts
 * without checking for null. A restart is ResetService followed by AsyncInit, which makes new
 * parts.
 */
#include "shop/purchases/IAPService.h"

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "backend/identity/ApplicationIdService.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/IpAddressService.h"
#include "backend/online/OnlineCheckerService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/services/Implementers.h"
#include "core/services/ServicesManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/startup/DeveloperTools.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "player/store/DataCache.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "session/tracker/SessionTrackerService.h"
#include "shop/purchases/IAPAnalytics.h"
#include "shop/purchases/IAPDeviseConverter.h"
#include "shop/purchases/IAPManagerDebug.h"
#include "shop/purchases/IAPPurchaseController.h"
#include "shop/purchases/IAPStoreController.h"
#include "shop/purchases/IAttribution.h"
#include "shop/purchases/PurchasingCompliance.h"

namespace vantor {

using engine::New;
using engine::Ptr;
using engine::Task;

void IAPService::Describe(engine::TypeBuilder& type) {
  type.Class<IAPService>("Zelkor.IAP.IAPService")
      .Base<IService>()
      .Base<IServiceWithDependencies>()
      .Base<IInitSensitiveService>();
}

// AsyncInit binds four of these itself. Remote settings and attribution are interfaces, so the
// classes behind them are collected at run time and appended; a new implementer of IAttribution
// needs no change here.
std::vector<const engine::TypeInfo*> IAPService::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, AnalyticsUserIdService, ApplicationIdService, DataCache, DataCacheLocal,
                              DeviceIdService, IpAddressService, ZelLogin, OnlineCheckerService, OnlineDateService,
                              PlayerInventoryService, SessionTrackerService>();
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  std::ranges::copy(ImplementerTypes<IAttribution>(), std::back_inserter(classes));
  return classes;
}

// Reports success as soon as the store has been asked to open, so success says nothing about
// products or prices. Listeners added to the events of an earlier start aren't carried over,
// because each run that gets past the config check creates a new IAPEvents.
Task<ServiceInitializationResponse> IAPService::AsyncInit() {
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<DataCache> dataCache;
  engine::Ref<OnlineDateService> onlineDate;
  engine::Ref<PlayerInventoryService> playerInventory;
  BindService(analytics);
  BindService(dataCache);
  BindService(onlineDate);
  BindService(playerInventory);
  _config = IAPConfig::Instance();
  // Leaves before any part is created: after a failed first start _purchaseController is still
  // null, which ResetService checks.
  if (!_config) co_return {ServiceStatus::FAILURE, "There are no settings"};
  // Has to come before the controllers are made, so that they start with the settings of the
  // document.
  _config->InitializeFromRemoteSettings(IRemoteSettings::Find());

  const auto compliance = New<PurchasingComplianceControllerAndroid>();
  _events = New<IAPEvents>();
  _persistantData = New<IAPPersistantData>(dataCache, playerInventory);
  _storeController = New<IAPStoreController>(_config, _events, compliance);
  // Connected before the store is opened below, so the news that products are loaded can't be
  // missed.
  _storeController->OnInitializationSuccess.Add(_events.Get(), &IAPEvents::NotifyOnProductsLoaded);
  _purchaseController = New<IAPPurchaseController>(
      IAPPurchaseController::Parts{.config = _config,
                                   .deviseConverter = IAPDeviseConverter::Instance(),
                                   .events = _events,
                                   .persistantData = _persistantData,
                                   .storeController = _storeController,
                                   .analytics = New<IAPAnalytics>(_config, _persistantData, analytics),
                                   .compliance = compliance,
                                   .onlineDate = onlineDate});
  if (kDeveloperTools) _debug = &engine::SceneObject::Create("IAPManagerDebug")->Add<IAPManagerDebug>();
  // Comes last, since an opening store may at once deliver payments from an earlier run, and those
  // need the purchase controller.
  _storeController->InitializePurchasing();
  co_return ServiceInitializationResponse::Success;
}

// Ends the waiting purchases first, while the store controller is still working, and closes the
// store after that. The pointers stay set, so until the next AsyncInit calls still reach the old
// parts.
void IAPService::ResetService() {
  if (_debug) Destroy(&_debug->Owner());
  if (!_purchaseController) return;
  _purchaseController->Dispose();
  // Needs the same events object that was added, so it must run before AsyncInit replaces _events.
  _storeController->OnInitializationSuccess.Remove(_events.Get(), &IAPEvents::NotifyOnProductsLoaded);
  _storeController->Dispose();
}

// --- products ---

bool IAPService::IsProductAvailable(std::string_view productId) const {
  return _storeController->IsProductAvailable(productId);
}

const ProductMetadata* IAPService::GetProductMetaData(std::string_view productId) const {
  return _storeController->GetProductMetaData(productId);
}

std::string IAPService::GetLocalizedPriceString(std::string_view productId) const {
  const ProductMetadata* metadata = GetProductMetaData(productId);
  return metadata != nullptr ? metadata->localizedPriceString : "";
}

// NaN compares unequal to everything, itself included, so callers have to test with std::isnan.
// The price is narrowed to a float: 19.99 becomes about 19.9899998, and exact sums should start
// from the metadata.
float IAPService::GetLocalizedPrice(std::string_view productId) const {
  const ProductMetadata* metadata = GetProductMetaData(productId);
  return metadata != nullptr ? static_cast<float>(metadata->localizedPrice) : std::numeric_limits<float>::quiet_NaN();
}

// --- purchases ---

Ptr<IAPPurchaseData> IAPService::InitiatePurchase(const std::string& productId, const TransactionContext& context) {
  return _purchaseController->InitiatePurchase(productId, context);
}
Task<Ptr<IAPPurchaseData>> IAPService::PurchaseProduct(Ptr<IAPPurchaseData> purchase) {
  return _purchaseController->PurchaseProduct(std::move(purchase));
}
bool IAPService::MarkPurchaseAsCollected(Ptr<IAPPurchaseData> purchase) {
  return _purchaseController->MarkPurchaseAsCollected(std::move(purchase));
}
// Reads the stored records directly, without the purchase controller, so asking has no part in
// processing them.
IAPPurchases IAPService::GetPendingPurchases() const { return _persistantData->GetInProgress(); }
IAPPurchases IAPService::ProcessPendingPurchases() { return _purchaseController->ProcessPendingPurchases(); }
Task<RestoreResponse> IAPService::RestorePurchases() { return _purchaseController->RestorePurchases(); }

float IAPService::GetIapLtv() const { return _persistantData->GetIapLtv(); }
float IAPService::SetIapLtv(float usd) { return _persistantData->SetIapLtv(usd); }
// Raises the number of purchases along with the sum, and returns the amount that was added, not
// the new total.
float IAPService::IncreaseIapLtv(float usd) { return _persistantData->RecordPurchase(usd); }
// Takes the sum, the number of purchases and the records still waiting, so paid goods that nobody
// has collected are dropped too.
void IAPService::DeleteData() { _persistantData->DeleteData(); }

}  // namespace vantor
