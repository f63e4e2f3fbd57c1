/*
 * Takes one label from the question of how much is missing to a final state.
 * InitializeDownloadSize has to run before PerformDownload, because the total it gets from the
 * store decides whether anything is fetched. TryPerformDownload does the work and may throw;
 * PerformDownload turns this into a state and a kept exception, and reports to analytics on both
 * sides.
 */
#include "assets/bundles/BundleDownloadItem.h"

#include <cmath>

#include "assets/bundles/BundleStore.h"
#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/NumberText.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "AddressableAssetsCDNService";

}  // namespace

// Divides by 1024 until the number is below it or the units run out, then rounds to two decimals:
// 1300000 becomes 1269.53 KB, then 1.24 MB.
std::string ByteToString(double bytes) {
  const char* const units[] = {"B", "KB", "MB", "GB", "TB"};
  const char* const* unit = units;
  for (; bytes >= 1024 && unit != std::end(units) - 1; ++unit) bytes /= 1024;
  return engine::NumberText(std::round(bytes * 100) / 100) + " " + *unit;
}

void BundleDownloadItem::InitializeDownloadSize() {
  _state = DownloadState::NOT_STARTED;
  _downloadedBytes = _totalBytes = 0;
  try {
    // Throws for a label that no bundle has. The total then stays 0 and adds nothing to the
    // group's sum.
    _totalBytes = _store->DownloadSize(_label);
  } catch (...) {
    _exception = std::current_exception();
    _state = DownloadState::FAILED;
  }
}

engine::Task<> BundleDownloadItem::PerformDownload(bool isOnline, engine::CancellationToken token) {
  const engine::Clock& clock = engine::App::Current().Clock();
  const double startedAt = clock.RealTime();
  AnalyticsContext size;
  if (_totalBytes > 0) size.Add({{"total_size", _totalBytes}, {"total_size_human", ByteToString(_totalBytes)}});
  _analyticsService->SendEvent("asset_download_start", size);
  try {
    co_await TryPerformDownload(isOnline, token);
    _state = DownloadState::COMPLETED;
  } catch (...) {
    _exception = std::current_exception();
    _state = DownloadState::FAILED;
    ZelLog::Error(kEmitter, "Failed downloading bundle: " + _label);
    ZelLog::Exception(kEmitter, _exception);
  }
  const bool isCompleted = _state == DownloadState::COMPLETED;
  if (isCompleted && _totalBytes > 0) OnCompleted.Raise(*this);
  _analyticsService->SendEvent("asset_download_end",
                               {{"elapsed_time", static_cast<float>(clock.RealTime() - startedAt)},
                                {"total_size", _totalBytes},
                                {"total_size_human", ByteToString(_totalBytes)},
                                {"success", isCompleted}});
}

engine::Task<> BundleDownloadItem::TryPerformDownload(bool isOnline, engine::CancellationToken token) {
  // Nothing is missing, so being offline doesn't matter, and PerformDownload still sets COMPLETED.
  if (_totalBytes < 1) co_return;
  if (!isOnline) {
    throw engine::InvalidOperationError("BundleDownloadItem: " + _label +
                                        " total download size is not 0 and we're offline. Failing download.");
  }
  _state = DownloadState::IN_PROGRESS;
  _exception = nullptr;
  SetDownloadedBytes(0);
  // The function holds a bare this, so the item has to live until the store is done.
  co_await _store->Download(_label, [this](int64_t bytes) { SetDownloadedBytes(bytes); }, token);
  // The store looks at the bytes once a frame and may not report the last ones.
  SetDownloadedBytes(_totalBytes);
}

void BundleDownloadItem::SetDownloadedBytes(int64_t bytes) {
  _downloadedBytes = bytes;
  OnProgressChanged.Raise(*this);
}

}  // namespace vantor
