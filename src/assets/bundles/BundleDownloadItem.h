#pragma once

#include <string>

#include "engine/base/Cancellation.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/types/Enum.h"

namespace vantor {

class AnalyticsService;
class BundleStore;

ENGINE_ENUM(DownloadState, NOT_STARTED, IN_PROGRESS, COMPLETED, FAILED);

// The download of all bundles with one label.
class BundleDownloadItem : public engine::Shared {
 public:
  BundleDownloadItem(engine::Ptr<BundleStore> store, engine::Ref<AnalyticsService> analyticsService, std::string label)
      : _store(std::move(store)), _analyticsService(std::move(analyticsService)), _label(std::move(label)) {}

  const std::string& Label() const { return _label; }
  DownloadState State() const { return _state; }
  int64_t TotalBytes() const { return _totalBytes; }  // what the device still needed at the beginning
  int64_t DownloadedBytes() const { return _downloadedBytes; }
  float Progress() const { return _totalBytes < 1 ? 0 : static_cast<float>(_downloadedBytes) / _totalBytes; }
  const std::exception_ptr& Exception() const { return _exception; }  // why it failed

  void InitializeDownloadSize();
  // Doesn't fail: the state tells. Analytics hears of the beginning and the end.
  engine::Task<> PerformDownload(bool isOnline, engine::CancellationToken token);

  engine::Event<void(BundleDownloadItem&)> OnProgressChanged;
  engine::Event<void(BundleDownloadItem&)> OnCompleted;  // not when everything was there already

 private:
  engine::Task<> TryPerformDownload(bool isOnline, engine::CancellationToken token);
  void SetDownloadedBytes(int64_t bytes);

  engine::Ptr<BundleStore> _store;
  engine::Ref<AnalyticsService> _analyticsService;
  std::string _label;
  DownloadState _state = DownloadState::NOT_STARTED;
  int64_t _totalBytes = 0, _downloadedBytes = 0;
  std::exception_ptr _exception;
};

std::string ByteToString(double bytes);  // 1.5 KB

}  // namespace vantor
