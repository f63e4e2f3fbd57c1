/*
 * Fetches two files in a row: first the segmentation file, which tells which settings go to which
 * devices, then the settings file of the A/B group or baseline picked from it. A group goes before
 * a baseline, and it comes from a forced choice, a remembered pick or a new draw. The steps share
 * one list of issue codes. A fetch that stops early leaves the present document and its source as
 * they were, so the caller can check for a document and turn to the shipped data.
 */
#include "configuration/remote/RemoteSettingsController.h"

#include "backend/clock/OnlineDateService.h"
#include "backend/online/GeoLocationService.h"
#include "backend/online/OnlineCheckerService.h"
#include "configuration/remote/ForcedConfig.h"
#include "configuration/remote/RemoteSettingsConfig.h"
#include "core/log/ZelLog.h"
#include "engine/types/Json.h"
#include "engine/types/ValueTypes.h"
#include "player/store/DataCache.h"

namespace vantor {

RemoteSettingsController::RemoteSettingsController(Services services)
    : _services(std::move(services)), _config(RemoteSettingsConfig::Instance()) {
  // The methods below use the config without a check, so a missing one ends the construction here.
  if (!_config) throw engine::InvalidOperationError("The remote settings have no settings of their own.");
}
RemoteSettingsController::~RemoteSettingsController() = default;

engine::Ptr<CachedRemoteFileGetter> RemoteSettingsController::Getter(std::string address, std::string fallbackAddress,
                                                                     std::string cacheKey) {
  return engine::New<CachedRemoteFileGetter>(std::move(address), std::move(fallbackAddress), std::move(cacheKey),
                                             _config->webRequestTimeoutSeconds, _services.dataCacheLocal,
                                             _services.onlineChecker);
}

// This coroutine goes on using the members after each wait, so the controller has to outlive it.
// By the time of an early return a code has been added to the issues.
engine::Task<> RemoteSettingsController::GetRemoteOrCachedData() {
  const std::string address = _config->AppUrl(_config->segmentationFileNameProd);
  if (address.empty()) {
    _issues->emplace_back("INCORRECT_SEGMENTATION_FILE_URL");
    co_return;
  }
  _segmentationGetter =
      Getter(address, _config->AppUrl(_config->segmentationFileNameDev), "RemoteSettingsSegmentationFile");
  const auto segmentation = co_await _segmentationGetter->GetData("SEGMENTATION_FILE", _issues);
  if (!segmentation) {
    _issues->emplace_back("MISSING_SEGMENTATION_FILE");
    co_return;
  }
  // ReadFields leaves a field alone when the file doesn't name it. Without this reset, the tests
  // of an earlier fetch would outlast their removal from the file.
  _segmentationFile = {};
  engine::ReadContext context;
  engine::ReadFields(engine::TypeInfoOf<vantor::SegmentationFile>(), &_segmentationFile, segmentation->Document->Root(),
                     context);

  std::optional<PickedConfig> picked = PickConfig();
  if (!picked) co_return;
  _configGetter = Getter(picked->remoteUrl, "", picked->localCacheKey);
  const auto config = co_await _configGetter->GetData("CONFIG_FILE", _issues);
  if (!config) {
    _issues->emplace_back("MISSING_CONFIG_FILE");
    co_return;
  }
  _document = config->Document;
  _source = config->Source;
  picked->etag = config->etag;
  // Stored after the settings file has come, so a failed fetch leaves the last stored pick, which
  // the analytics context reads, as it was.
  PickedConfig::Set(*_services.dataCacheLocal, std::move(*picked));
}

std::optional<PickedConfig> RemoteSettingsController::PickConfig() {
  const Segment& segment = Segment::GetCurrent(*_services.dataCacheLocal, *_services.geoLocation);
  if (const auto pick = PickAbGroup(segment)) {
    // A forced group may belong to a test that isn't live; a remembered or drawn one may not.
    const bool isForced = ForcedConfig::AbGroup().has_value();
    if (const auto found = _segmentationFile.TryGetAbGroup(pick->abTestId, pick->abGroupId, segment, isForced)) {
      // The cache key holds both ids: test "prices" with group "g" gives
      // "RemoteSettingsPickedData_pricesg".
      return PickedConfig{.configType = CONFIG_TYPE::AB_TEST,
                          .baselineId = {},
                          .abTestId = pick->abTestId,
                          .abGroupId = pick->abGroupId,
                          .localCacheKey = "RemoteSettingsPickedData_" + pick->abTestId + pick->abGroupId,
                          .remoteUrl = found->group->url,
                          .etag = {},
                          .moduleConfigTuples = found->group->configs};
    }
    // A remembered test that was stopped ends up here, since IsAbStillValid doesn't look at the
    // status but TryGetAbGroup does. Its pick is marked as past, and the same fetch goes on to a
    // baseline.
    _issues->emplace_back("AB_GROUP_NOT_FOUND");
    AbGroupPickHistory::CleanByMarkingAsPast(*_services.dataCache, *pick);
  }
  if (const Baseline* baseline = _segmentationFile.PickBaseline(segment, *_issues)) {
    return PickedConfig{.configType = CONFIG_TYPE::BASELINE,
                        .baselineId = baseline->baselineId,
                        .abTestId = {},
                        .abGroupId = {},
                        .localCacheKey = "RemoteSettingsPickedData_baseline_" + baseline->baselineId,
                        .remoteUrl = baseline->url,
                        .etag = {},
                        .moduleConfigTuples = baseline->configs};
  }
  ZelLog::Error(
      "[GetRemoteOrCachedData] Could not match with any baseline. That's not normal. Will fallback on the default "
      "data.");
  _issues->emplace_back("NO_MATCHING_BASELINE");
  return std::nullopt;
}

// A forced baseline rules out any group. A forced group skips the history, so that a remembered
// pick can't win over it.
std::optional<AbGroupPick> RemoteSettingsController::PickAbGroup(const Segment& segment) {
  if (ForcedConfig::Baseline()) return std::nullopt;
  if (!ForcedConfig::AbGroup()) {
    const auto history = AbGroupPickHistory::Get(*_services.dataCache);
    if (const AbGroupPick* pick = history->GetPickedAbGroup()) {
      if (_segmentationFile.IsAbStillValid(*pick, segment, *_issues)) return *pick;
      // No return here: a device whose pick has lapsed takes part in the draw below at once.
      AbGroupPickHistory::CleanByMarkingAsPast(*_services.dataCache, *pick);
    }
  }
  return _segmentationFile.PickAbGroup(*_services.dataCache, *_services.dateService, segment, *_issues);
}

void RemoteSettingsController::FallbackOnShippedData() {
  _document = _config->DefaultBaselineData();
  _source = REMOTE_FILE_SOURCE::SHIPPED_ASSET;
}

void RemoteSettingsController::CancelOfflineHandler() {
  // Either getter is null until a fetch has got as far as making it.
  for (const auto& getter : {_segmentationGetter, _configGetter}) {
    if (getter) getter->CancelOnlineRemoteGetterHandler();
  }
}

}  // namespace vantor
