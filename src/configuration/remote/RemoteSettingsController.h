/*
 * Declares the holder of the current settings document and the state that a fetch works through:
 * the segmentation file, the two getters and the issue codes. The owner hands over the services,
 * awaits the fetch, and then looks at the document to see whether the shipped data has to step in.
 */
#pragma once

#include "configuration/remote/CachedRemoteFile.h"
#include "configuration/remote/PickedConfig.h"

namespace vantor {

class DataCache;
class GeoLocationService;
class OnlineDateService;
class RemoteSettingsConfig;

// Finds the settings document of this device and holds it.
class RemoteSettingsController : public engine::Shared {
 public:
  struct Services {
    engine::Ref<OnlineCheckerService> onlineChecker;
    engine::Ref<DataCacheLocal> dataCacheLocal;
    engine::Ref<DataCache> dataCache;
    engine::Ref<GeoLocationService> geoLocation;
    engine::Ref<OnlineDateService> dateService;
  };
  explicit RemoteSettingsController(Services services);
  ~RemoteSettingsController() override;

  // Asks the server which document it is, and gets that. When there is none the present one stays.
  engine::Task<> GetRemoteOrCachedData();
  // Replaces the present document without asking whether there is one, so check Document() first.
  void FallbackOnShippedData();
  void CancelOfflineHandler();

  const std::shared_ptr<const engine::JsonDocument>& Document() const { return _document; }  // none at first
  REMOTE_FILE_SOURCE Source() const { return _source; }
  // Refilled by each fetch that gets a segmentation file: pointers into it don't last beyond a
  // refresh.
  const vantor::SegmentationFile& SegmentationFile() const { return _segmentationFile; }
  // Open to changes so that the service can add codes of its own. A refresh adds to the codes of
  // the start.
  std::vector<std::string>& InitIssues() { return *_issues; }

 private:
  engine::Ptr<CachedRemoteFileGetter> Getter(std::string address, std::string fallbackAddress, std::string cacheKey);
  std::optional<PickedConfig> PickConfig();
  std::optional<AbGroupPick> PickAbGroup(const Segment& segment);

  Services _services;
  engine::Ptr<RemoteSettingsConfig> _config;
  // Kept after the fetch so that CancelOfflineHandler can still reach them.
  engine::Ptr<CachedRemoteFileGetter> _segmentationGetter, _configGetter;
  CachedRemoteFileGetter::Issues _issues = std::make_shared<std::vector<std::string>>();
  vantor::SegmentationFile _segmentationFile;
  std::shared_ptr<const engine::JsonDocument> _document;
  REMOTE_FILE_SOURCE _source = REMOTE_FILE_SOURCE::NONE;
};

}  // namespace vantor
