/*
 * Brings remote asset bundles to the client while the services start. AsyncInit reads the
 * settings, binds services, updates the catalogue if the client is online, then awaits the
 * mandatory bundles and leaves the optional ones to go on by themselves. Each set of labels
 * becomes a group that shares the service's store; DownloadBundleGroup runs it and passes its
 * progress and completion on to the service's own events. Downloads need the online checker and
 * the store that AsyncInit provides.
 */
#include "assets/bundles/AddressableAssetsCDNService.h"

#include <algorithm>

#include "backend/online/OnlineCheckerService.h"
#include "core/async/MainThreadExecutor.h"
#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "AddressableAssetsCDNService";
// Bounds the error text in the response details: of a message of 50 bytes the first 32 remain, and
// a shorter one stays whole.
constexpr size_t kLongestDetails = 32;

}  // namespace

void AddressableAssetsCDNConfig::Describe(engine::TypeBuilder& type) {
  type.Class<AddressableAssetsCDNConfig>("Zelkor.LiveOps.AddressableAssetsCDNConfig")
      .Base<engine::DataAsset>()
      .Field("_catalogueUrl", &AddressableAssetsCDNConfig::_catalogueUrl)
      .Field("_mandatoryLabelsToPreload", &AddressableAssetsCDNConfig::_mandatoryLabelsToPreload)
      .Field("_optionalLabelsToPreload", &AddressableAssetsCDNConfig::_optionalLabelsToPreload)
      .Field("_loadLabelsSequentially", &AddressableAssetsCDNConfig::_loadLabelsSequentially);
}

engine::Ptr<AddressableAssetsCDNConfig> AddressableAssetsCDNConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<AddressableAssetsCDNConfig>("ZelkorServices/LiveOps",
                                                                             "AddressableAssetsCDN");
}

void AddressableAssetsCDNService::Describe(engine::TypeBuilder& type) {
  type.Class<AddressableAssetsCDNService>("Zelkor.LiveOps.AddressableAssetsCDNService").Base<IService>();
}

std::vector<const engine::TypeInfo*> AddressableAssetsCDNService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, MainThreadExecutor, OnlineCheckerService>();
}

engine::Task<ServiceInitializationResponse> AddressableAssetsCDNService::AsyncInit() {
  const auto config = AddressableAssetsCDNConfig::Instance();
  if (!config) throw engine::InvalidOperationError("The remote bundles have no settings.");
  // With no labels there is nothing to fetch, so the start succeeds without asking whether the
  // client is online.
  if (config->_mandatoryLabelsToPreload.empty() && config->_optionalLabelsToPreload.empty()) {
    co_return ServiceInitializationResponse::Success;
  }
  BindService(_analyticsService);
  BindService(_onlineChecker);
  if (!_store) _store = engine::New<BundleStore>(config->_catalogueUrl);
  // The catalogue comes before the downloads, which work with the same store. An update that is
  // skipped or fails with an engine error doesn't stop the start; it only fills the details.
  std::string details = co_await TryUpdatingCatalogs(co_await _onlineChecker->IsOnline());
  co_await DownloadBundles("mandatory_assets", config->_mandatoryLabelsToPreload);
  // Not awaited, so that optional bundles can't hold up the start.
  DownloadBundles("optional_assets", config->_optionalLabelsToPreload).Forget();
  co_return ServiceInitializationResponse{ServiceStatus::SUCCESS, std::move(details)};
}

engine::Task<std::string> AddressableAssetsCDNService::TryUpdatingCatalogs(bool isOnline) {
  if (!isOnline) co_return "Client is offline, skipping catalog update.";
  try {
    co_await _store->UpdateCatalogue();
    co_return "";
  } catch (const engine::Error& error) {
    // The log gets the whole exception, since the response carries only the shortened text.
    ZelLog::Exception(kEmitter, std::current_exception());
    co_return error.Message().substr(0, kLongestDetails);
  }
}

engine::Task<> AddressableAssetsCDNService::DownloadBundles(std::string groupId, std::vector<std::string> labelsToLoad,
                                                            engine::CancellationToken token) {
  return DownloadBundleGroup(CreateBundleGroupDownloadItem(std::move(groupId), labelsToLoad), std::move(token));
}

AddressableAssetsCDNService::Group AddressableAssetsCDNService::CreateBundleGroupDownloadItem(
    std::string groupId, const std::vector<std::string>& labelsToLoad) {
  return engine::New<BundleGroupDownloadItem>(std::move(groupId), labelsToLoad, _store, _analyticsService);
}

engine::Task<> AddressableAssetsCDNService::DownloadBundleGroup(Group group, engine::CancellationToken token) {
  if (!group) throw engine::ArgumentNullError("bundleGroupDownloadItem");
  const bool isOnline = co_await _onlineChecker->IsOnline();
  // A group that is passed in a second time stays listed once.
  if (std::ranges::find(_downloadItems, group) == _downloadItems.end()) _downloadItems.push_back(group);
  {
    // The block ends the subscription before the closing events, so the service stops forwarding
    // once the download is through, also when it throws.
    const engine::Subscription progress = group->OnProgressChanged.Subscribe(
        [this](BundleGroupDownloadItem& item) { OnBundleGroupDownloadProgressChanged.Raise(item); });
    co_await group->PerformDownload(AddressableAssetsCDNConfig::Instance()->_loadLabelsSequentially, isOnline, token);
  }
  // Raised once more by hand, so that listeners see the final state before they hear of the
  // completion.
  OnBundleGroupDownloadProgressChanged.Raise(*group);
  OnBundleGroupDownloadCompleted.Raise(*group);
}

bool AddressableAssetsCDNService::IsBundleDownloadInProgress() const {
  // Finished groups stay in the list, so their state decides and not whether the list is empty.
  return std::ranges::any_of(_downloadItems,
                             [](const Group& group) { return group->State() == DownloadState::IN_PROGRESS; });
}

void AddressableAssetsCDNService::ClearCache(const std::vector<engine::AssetReference>& references) {
  for (const engine::AssetReference& reference : references) {
    // Caught for each reference, so that one failure is logged and the others are still cleared.
    try {
      _store->Clear(reference.AssetGuid());
    } catch (const engine::Error& error) {
      ZelLog::Error(kEmitter, "Error clearing cache for " + reference.AssetGuid() + ": " + error.Message());
    }
  }
}

}  // namespace vantor
