/*
 * Starts the player's inventory and passes its changes on. AsyncInit gathers the services and
 * settings, picks one of two controllers and waits until it has loaded. From then on the
 * controller does the counting and storing, and OnTransaction tells analytics and then the
 * listeners of each transaction.
 */
#include "inventory/resources/PlayerInventoryService.h"

#include <algorithm>

#include "backend/online/OnlineCheckerService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/services/ServicesManager.h"
#include "core/values/StringExtensions.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "inventory/resources/PlayerInventoryOptimizedController.h"
#include "player/store/DataCache.h"

namespace vantor {

namespace {

struct ResourcesCatalogueRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<ResourcesCatalogueRemoteSettingsDto>().Field("resources_catalogue",
                                                            &ResourcesCatalogueRemoteSettingsDto::resources_catalogue);
  }
  ResourcesCatalogueDto resources_catalogue;
};

}  // namespace

void PlayerInventoryService::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerInventoryService>("Zelkor.PlayerInventoryNS.PlayerInventoryService")
      .Base<IService>()
      .Base<IServiceWithDependencies>()
      .Base<IInitSensitiveService>();
}

std::vector<const engine::TypeInfo*> PlayerInventoryService::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, OnlineCheckerService, DataCache, DataCacheLocal>();
  // AsyncInit reads the remote settings as well, so whatever these need has to start earlier too.
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> PlayerInventoryService::AsyncInit() {
  // A repeated start disposes the controller of the last one before a new one takes its place.
  ResetService();
  APlayerInventoryController::Services services;
  BindService(_analytics);
  BindService(services.onlineChecker);
  BindService(services.dataCache);
  BindService(services.dataCacheLocal);
  services.settings = PlayerInventorySettings::Instance();
  if (!services.settings) co_return {ServiceStatus::FAILURE, "There are no settings"};
  _settings = IRemoteSettings::Get<ResourcesCatalogueRemoteSettingsDto>().resources_catalogue;
  // The controller gets a pointer to the member, not to a local, so the catalogue has to be filled
  // before and live as long as the controller.
  services.catalogue = &_settings;

  // Made before the controller, because OnTransaction uses it without a check. Replacing it also
  // drops the listeners of an earlier start.
  _events = std::make_unique<PlayerInventoryEvents>();
  if (services.settings->UseInventoryRoutes()) {
    _mainController = engine::New<PlayerInventoryOptimizedController>(services);
  } else {
    _mainController = engine::New<PlayerInventoryOnlineDataCacheController>(services);
  }
  // Connected before the loading, so that a transaction raised during it is reported too.
  _mainController->OnTransaction.Add(this, &PlayerInventoryService::OnTransaction);
  const bool isReady = co_await _mainController->InitializeInventory();

  // The issues go out with a success as well, for example FALLBACK_ON_OTHER_INVENTORY.
  co_return {isReady ? ServiceStatus::SUCCESS : ServiceStatus::FAILURE, Joined(_mainController->Issues(), ",")};
}

void PlayerInventoryService::ResetService() {
  if (_mainController) _mainController->Dispose();
}

void PlayerInventoryService::OnTransaction(const InventoryTransactionData& transaction) {
  const std::string categoryId = _settings.GetCategoryId(transaction.ResourceId);
  // Reported before the listeners run. One of them may change the inventory again, and that nested
  // transaction is then reported after this one.
  ReportItemChange(*_analytics, _settings, categoryId, transaction);
  _events->OnItemChanged(categoryId, transaction);
}

}  // namespace vantor
