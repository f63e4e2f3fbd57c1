#pragma once

#include "assets/bundles/BundleGroupDownloadItem.h"
#include "assets/bundles/BundleStore.h"
#include "core/services/Service.h"
#include "engine/content/AssetReference.h"
#include "engine/content/DataAsset.h"

namespace vantor {

class OnlineCheckerService;

class AddressableAssetsCDNConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<AddressableAssetsCDNConfig> Instance();

  std::string _catalogueUrl;
  std::vector<std::string> _mandatoryLabelsToPreload;  // the start waits for them
  std::vector<std::string> _optionalLabelsToPreload;
  bool _loadLabelsSequentially = false;
};

// Brings content from a web server onto the device, at the start and whenever it is asked to.
class AddressableAssetsCDNService : public engine::Shared,
                                    public IService,
                                    public IServiceWithDependencies,
                                    public IServiceTimeoutOverride {
 public:
  using Group = engine::Ptr<BundleGroupDownloadItem>;

  static void Describe(engine::TypeBuilder& type);
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _downloadItems.clear(); }
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }

  engine::Task<> DownloadBundles(std::string groupId, std::vector<std::string> labelsToLoad,
                                 engine::CancellationToken token = {});
  Group CreateBundleGroupDownloadItem(std::string groupId, const std::vector<std::string>& labelsToLoad);
  engine::Task<> DownloadBundleGroup(Group group, engine::CancellationToken token = {});
  const std::vector<Group>& DownloadItems() const { return _downloadItems; }
  bool IsBundleDownloadInProgress() const;

  // What these assets came with is downloaded anew after the next start.
  void ClearCache(const std::vector<engine::AssetReference>& references);

  engine::Event<void(BundleGroupDownloadItem&)> OnBundleGroupDownloadProgressChanged, OnBundleGroupDownloadCompleted;

 private:
  // Answers why the catalogue is still the old one, if it is.
  engine::Task<std::string> TryUpdatingCatalogs(bool isOnline);

  engine::Ptr<BundleStore> _store;
  engine::Ref<AnalyticsService> _analyticsService;
  engine::Ref<OnlineCheckerService> _onlineChecker;
  std::vector<Group> _downloadItems;
};

}  // namespace vantor
