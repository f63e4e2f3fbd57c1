/*
 * Runs the settings as a service: the start binds the other services, lets the controller fetch a
 * document, takes the shipped one if none came, and reports the outcome to the analytics. Readers
 * then get their records filled from that document through Overwrite. The addresses of other
 * modules are taken from it too, checked and put into the local store, but just after a start that
 * brought nothing unusual. The refreshes at the end run the fetch alone, without the shipped data,
 * the event or the storing of addresses.
 */
#include "configuration/remote/RemoteSettingsService.h"

#include <fmt/ranges.h>

#include "backend/clients/OverridableRemoteSettingsAsset.h"
#include "backend/clock/OnlineDateService.h"
#include "backend/online/GeoLocationService.h"
#include "backend/online/OnlineCheckerService.h"
#include "configuration/remote/ForcedConfig.h"
#include "configuration/remote/RemoteSettingsController.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/base/Uuid.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "player/store/DataCache.h"

namespace vantor {

using engine::Task;

namespace {

// Has to equal the joined codes of a start where both files were unchanged, in the order in which
// the controller gets them.
constexpr const char* kNothingNew = "SEGMENTATION_FILE_NOT_MODIFIED;CONFIG_FILE_NOT_MODIFIED";

struct ModuleUrlsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<ModuleUrlsDto>().Field("module_urls", &ModuleUrlsDto::module_urls);
  }
  ModuleUrls module_urls;
};

// Passwords and saves go to these addresses: nobody may read along on the way. A developer's own machine is fine.
bool IsSafe(std::string_view address) {
  const bool isSecure = address.starts_with("https://");
  if (!isSecure && !address.starts_with("http://")) return false;
  // One of the two prefixes was found above, so the "//" is there.
  address.remove_prefix(address.find("//") + 2);
  const std::string_view place = address.substr(0, address.find_first_of("/?#"));
  const std::string_view host = place.substr(0, place.find(':'));
  if (host.empty() || place.find_first_of("@\\ ") != std::string_view::npos) return false;
  return isSecure || host == "localhost" || host == "127.0.0.1";
}

}  // namespace

void RemoteSettingsService::Describe(engine::TypeBuilder& type) {
  type.Class<RemoteSettingsService>("Zelkor.RemoteSettingsNS.RemoteSettingsService").Base<IService>();
}

RemoteSettingsService::RemoteSettingsService() = default;
RemoteSettingsService::~RemoteSettingsService() = default;

// These are the six services that AsyncInit binds; keep both lists in step.
std::vector<const engine::TypeInfo*> RemoteSettingsService::GetDependencyClasses() const {
  return ServiceTypes<OnlineCheckerService, AnalyticsService, DataCacheLocal, DataCache, GeoLocationService,
                      OnlineDateService>();
}

Task<ServiceInitializationResponse> RemoteSettingsService::AsyncInit() {
  BindService(_analytics);
  BindService(_dataCacheLocal);
  BindService(_dataCache);
  // The analytics and the two caches stay with this service for later calls. The other three are
  // bound straight into what the controller gets.
  RemoteSettingsController::Services services{.dataCacheLocal = _dataCacheLocal, .dataCache = _dataCache};
  BindService(services.onlineChecker);
  BindService(services.geoLocation);
  BindService(services.dateService);
  _controller = engine::New<RemoteSettingsController>(std::move(services));

  const engine::Clock& clock = engine::App::Current().Clock();
  const double start = clock.RealTime();
  co_await _controller->GetRemoteOrCachedData();
  if (!_controller->Document()) {
    _controller->InitIssues().emplace_back("REMOTE_OR_CACHED_IS_EMPTY");
    _controller->FallbackOnShippedData();
  }
  // Added before the event below is sent, so that the setter is in place for it.
  _analytics->AddEventContextSetter("RemoteSettingsService", {this, &RemoteSettingsService::SetEventContext});
  const std::string issues = fmt::format("{}", fmt::join(InitIssues(), ";"));
  // The status is a success even without a server, because the shipped document has taken over by
  // now. What went wrong is told by the issues.
  _analytics->SendEvent("remote_settings_init_end", {{"funnel_id", engine::NewUuid()},
                                                     {"duration", static_cast<float>(clock.RealTime() - start)},
                                                     {"source", RemoteSettingsSource()},
                                                     {"status", ServiceStatus::SUCCESS},
                                                     {"issues", issues}});
  // A first download gives "SEGMENTATION_FILE_MODIFIED;CONFIG_FILE_MODIFIED" and ends here, with
  // the codes as details and no addresses stored. The next start finds both files unchanged and
  // goes on to store them.
  if (!issues.empty() && issues != kNothingNew) co_return {ServiceStatus::SUCCESS, issues};
  StoreRemoteUrls();
  co_return ServiceInitializationResponse::Success;
}

void RemoteSettingsService::ResetService() {
  // There is no controller before AsyncInit has made one.
  if (_controller) _controller->CancelOfflineHandler();
}

void RemoteSettingsService::Overwrite(const engine::TypeInfo& type, void* record) const {
  // Without a document the record keeps the values it came with. With one, the fields that the
  // document doesn't name keep theirs.
  if (!_controller || !_controller->Document()) return;
  engine::ReadContext context;
  engine::ReadFields(type, record, _controller->Document()->Root(), context);
}

// This and the next two read the controller without a check, so they may be called once AsyncInit
// has made it.
const std::vector<std::string>& RemoteSettingsService::InitIssues() const { return _controller->InitIssues(); }
REMOTE_FILE_SOURCE RemoteSettingsService::RemoteSettingsSource() const { return _controller->Source(); }
const vantor::SegmentationFile& RemoteSettingsService::SegmentationFile() const {
  return _controller->SegmentationFile();
}

void RemoteSettingsService::StoreRemoteUrls() {
  auto urls = std::make_shared<ModuleUrls>(GetConfig<ModuleUrlsDto>().module_urls);
  for (std::string* url : {&urls->player_inventory, &urls->zel_login, &urls->data_cache}) {
    // An empty address is passed over without an error.
    if (url->empty() || IsSafe(*url)) continue;
    ZelLog::Error("The settings name a server that can't be trusted, which is left alone: " + *url);
    url->clear();
  }
  _dataCacheLocal->SetObject(ModuleUrls::kStoredKey, std::move(urls));
}

void RemoteSettingsService::SetEventContext(AnalyticsObject& item) {
  // Read from the store, where the controller puts a pick after its settings file has come.
  // Without one, the last group isn't added either.
  const auto picked = PickedConfig::Get(*_dataCacheLocal);
  if (!picked) return;
  AddParameter(item.Parameters(), "picked_config_type", picked->ConfigTypeString());
  AddParameter(item.Parameters(), "picked_config_id", picked->ConfigId());
  AddParameter(item.Parameters(), "picked_config_etag", picked->etag);
  if (picked->configType == CONFIG_TYPE::AB_TEST) {
    for (ParametersList* list : {&item.Parameters(), &item.Attributes()}) {
      AddParameter(*list, "ab_test_name", picked->abTestId);
      AddParameter(*list, "ab_group_name", picked->abGroupId);
    }
  }
  // Outside of the branch above, so a device on a baseline reports its last group as well.
  const auto history = AbGroupPickHistory::Get(*_dataCache);
  if (const AbGroupPick* last = history->GetLastAbGroup()) {
    AddParameter(item.Parameters(), "last_ab_test_name", last->abTestId);
    AddParameter(item.Parameters(), "last_ab_group_name", last->abGroupId);
  }
}

// --- for developers ---

Task<> RemoteSettingsService::ForceRefresh() { return _controller->GetRemoteOrCachedData(); }

// Not a coroutine: the choice is set during the call itself, so it is there when the fetch comes
// to pick. The two below work the same way.
Task<> RemoteSettingsService::ForceBaselineAndRefresh(std::string baselineId) {
  ForcedConfig::ForceBaseline(std::move(baselineId));
  return ForceRefresh();
}
Task<> RemoteSettingsService::ForceAbGroupAndRefresh(std::string abTestId, std::string abGroupId) {
  ForcedConfig::ForceAbGroup(std::move(abTestId), std::move(abGroupId));
  return ForceRefresh();
}
Task<> RemoteSettingsService::ClearForcedAndRefresh() {
  ForcedConfig::ClearForced();
  return ForceRefresh();
}

}  // namespace vantor
