#pragma once

#include <vector>

#include "assets/bundles/BundleDownloadItem.h"

namespace vantor {

// The downloads of several labels.
class BundleGroupDownloadItem : public engine::Shared {
 public:
  BundleGroupDownloadItem(std::string groupId, const std::vector<std::string>& labels,
                          const engine::Ptr<BundleStore>& store, engine::Ref<AnalyticsService> analyticsService);

  const std::string& GroupId() const { return _groupId; }
  DownloadState State() const { return _state; }
  int64_t TotalBytes() const { return _totalBytes; }
  int64_t DownloadedBytes() const { return _downloadedBytes; }
  float Progress() const;
  const std::vector<engine::Ptr<BundleDownloadItem>>& BundleDownloadItems() const { return _items; }

  // It is completed also when single labels failed; it fails, and downloads nothing, when a label isn't known.
  engine::Task<> PerformDownload(bool loadAssetsSequentially, bool isOnline, engine::CancellationToken token);

  engine::Event<void(BundleGroupDownloadItem&)> OnProgressChanged, OnCompleted;

 private:
  void OnBundleProgressChanged(BundleDownloadItem& item);

  std::string _groupId;
  std::vector<engine::Ptr<BundleDownloadItem>> _items;
  DownloadState _state = DownloadState::NOT_STARTED;
  int64_t _totalBytes = 0, _downloadedBytes = 0;
};

}  // namespace vantor
