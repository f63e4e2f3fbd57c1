/*
 * Runs the downloads of several labels as one and adds up their bytes. PerformDownload first asks
 * every item for its size and gives up if one can't tell; then it hands the items to
 * ParallelProcessor. Progress flows back through the items' events, each of which makes the group
 * sum up again and raise its own.
 */
#include "assets/bundles/BundleGroupDownloadItem.h"

#include "core/async/ParallelProcessor.h"
#include "core/log/ZelLog.h"
#include "engine/base/Format.h"

namespace vantor {

namespace {

constexpr int kMostAtOnce = 10;

}  // namespace

BundleGroupDownloadItem::BundleGroupDownloadItem(std::string groupId, const std::vector<std::string>& labels,
                                                 const engine::Ptr<BundleStore>& store,
                                                 engine::Ref<AnalyticsService> analyticsService)
    : _groupId(std::move(groupId)) {
  for (const std::string& label : labels) {
    _items.push_back(engine::New<BundleDownloadItem>(store, analyticsService, label));
    _items.back()->OnProgressChanged.Add(this, &BundleGroupDownloadItem::OnBundleProgressChanged);
  }
}

// Completion counts as 1 in itself, since the bytes may not get there: the total is 0 when all was
// on the device, and failed items leave a gap.
float BundleGroupDownloadItem::Progress() const {
  if (_state == DownloadState::COMPLETED) return 1;
  return _totalBytes < 1 ? 0 : static_cast<float>(_downloadedBytes) / static_cast<float>(_totalBytes);
}

engine::Task<> BundleGroupDownloadItem::PerformDownload(bool loadAssetsSequentially, bool isOnline,
                                                        engine::CancellationToken token) {
  _state = DownloadState::NOT_STARTED;
  _totalBytes = _downloadedBytes = 0;
  int failures = 0;
  std::string failed;
  // A bundle with two of the labels counts in both items: 100 missing bytes make a total of 200.
  for (const auto& item : _items) {
    item->InitializeDownloadSize();
    _totalBytes += item->TotalBytes();
    if (item->State() == DownloadState::FAILED) failed += (failures++ > 0 ? ", " : "") + item->Label();
  }
  if (failures > 0) {
    _state = DownloadState::FAILED;
    ZelLog::Error("AddressableAssetsCDNService",
                  engine::Format("Failed to initialize download size for {0} bundles: {1}", failures, failed));
    // Ends without an exception and without OnCompleted, so a caller has to look at the state.
    co_return;
  }
  _state = DownloadState::IN_PROGRESS;
  try {
    co_await ParallelProcessor::Process(
        _items, loadAssetsSequentially ? 1 : kMostAtOnce,
        [isOnline](const engine::Ptr<BundleDownloadItem>& item, engine::CancellationToken itsToken) {
          return item->PerformDownload(isOnline, std::move(itsToken));
        },
        token);
  } catch (...) {  // cancelled
    // Set before the exception goes on, or the group would seem to be in progress for good.
    _state = DownloadState::FAILED;
    throw;
  }
  _state = DownloadState::COMPLETED;
  OnCompleted.Raise(*this);
}

void BundleGroupDownloadItem::OnBundleProgressChanged(BundleDownloadItem&) {
  // Summed anew rather than added to, because an item goes back to 0 when its download begins.
  _downloadedBytes = 0;
  for (const auto& item : _items) _downloadedBytes += item->DownloadedBytes();
  OnProgressChanged.Raise(*this);
}

}  // namespace vantor
