#pragma once

#include "configuration/remote/IRemoteSettings.h"
#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class DataCache;
class DataCacheLocal;
class RemoteSettingsController;
struct SegmentationFile;
enum class REMOTE_FILE_SOURCE;

// The settings document: the one that the maker's server gives to this device, as a baseline or as a group of an A/B
// test; the last one that it gave, when it doesn't answer in time; or the one that came with the game. It stays the
// same until a refresh. Readers have records of their own:
//
//   const auto ads = remoteSettings->GetConfig<AdsDto>().ads;
class RemoteSettingsService : public engine::Shared,
                              public IService,
                              public IServiceWithDependencies,
                              public IServiceTimeoutOverride,
                              public IRemoteSettings {
 public:
  static void Describe(engine::TypeBuilder& type);
  RemoteSettingsService();
  ~RemoteSettingsService() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // What was unusual since the start, by codes.
  const std::vector<std::string>& InitIssues() const;
  REMOTE_FILE_SOURCE RemoteSettingsSource() const;
  const vantor::SegmentationFile& SegmentationFile() const;

  // Asks the server again. The others do that after a change of the developer's choice, see ForcedConfig.
  engine::Task<> ForceRefresh();
  engine::Task<> ForceBaselineAndRefresh(std::string baselineId);
  engine::Task<> ForceAbGroupAndRefresh(std::string abTestId, std::string abGroupId);
  engine::Task<> ClearForcedAndRefresh();

 private:
  void Overwrite(const engine::TypeInfo& type, void* record) const override;
  void StoreRemoteUrls();
  void SetEventContext(AnalyticsObject& item);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCache> _dataCache;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ptr<RemoteSettingsController> _controller;
};

}  // namespace vantor
