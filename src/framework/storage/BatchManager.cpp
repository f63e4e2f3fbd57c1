/*
 * Keeps batches in the data cache, each under its own id beside a list of those ids, and hands
 * them to the owner until it answers REMOVE. The start-up events, the loss of focus and the timer
 * all lead to Flush, which goes through FlushQueue and ProcessBatch and then sets the next timer.
 * _isFlushing lets one flush run at a time, and _isDisposed, checked again after each batch, keeps
 * a disposed manager off the list that its successor uses.
 */
#include "framework/storage/BatchManager.h"

#include <set>

#include "core/async/TasksExtensions.h"
#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"

namespace vantor {

using engine::Ptr;
using engine::Ref;
using engine::Task;

BatchOptions BatchOptions::WithSizeAndTimeLimit(int timeFrameInSeconds, int itemsLimitPerBatch,
                                                std::string dataCacheSuffix, int maxBatchesToKeep, int) {
  if (timeFrameInSeconds == 0 && itemsLimitPerBatch == 0) {
    throw engine::ArgumentError("Either a time or items limit must be used to use the BatchManager.");
  }
  if (dataCacheSuffix.empty()) {
    throw engine::ArgumentError("You must provide a non null nor empty string", "dataCacheSuffix");
  }
  // Only cut from above: 120 seconds become 90, while a negative time frame stays as it is and
  // means no timer to StartTimer.
  return {std::min(timeFrameInSeconds, 90), itemsLimitPerBatch, std::move(dataCacheSuffix),
          std::min(maxBatchesToKeep, 50000)};
}

ABatchManager::ABatchManager(Ref<DataCacheLocal> dataCache, BatchOptions options, std::string logEmitterName)
    : _dataCache(std::move(dataCache)),
      _options(std::move(options)),
      _batchesDataCacheKey("BatchManager_batches_" + _options.DataCacheSuffix),
      _logEmitterName(std::move(logEmitterName)) {}

ABatchManager::~ABatchManager() { SafeCancel(_flushTimerCancellation); }

// Called from the constructor of the derived class, because Migrate needs virtual methods that
// can't be reached while the base is being built. The ids are loaded before subscribing, as a
// subscription brings on a flush at once when the start-up has already ended.
void ABatchManager::Start() {
  _batchIds = _dataCache->GetObject<std::vector<std::string>>(_batchesDataCacheKey);
  if (!_batchIds) _batchIds = std::make_shared<std::vector<std::string>>();
  ServicesManagerEvents::OnServicesInitialized().Add(this, &ABatchManager::ServicesManagerInitialized);
  ServicesManagerEvents::OnServicesInitializationFailed().Add(this, &ABatchManager::ServicesManagerInitialized);
  engine::App::Current().FocusChanged.Add(this, &ABatchManager::OnFocusChange);
  Migrate();
}

void ABatchManager::Dispose() {
  _isDisposed = true;
  SafeCancel(_flushTimerCancellation);
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &ABatchManager::ServicesManagerInitialized);
  ServicesManagerEvents::OnServicesInitializationFailed().Remove(this, &ABatchManager::ServicesManagerInitialized);
  engine::App::Current().FocusChanged.Remove(this, &ABatchManager::OnFocusChange);
}

// Earlier versions kept all batches under two keys.
void ABatchManager::Migrate() {
  // The failed ones go last into the list of ids, so the next flush, which runs backwards, hands
  // them over first.
  std::vector<std::string> keys = {"OnProcessBatches" + _options.DataCacheSuffix,
                                   "FailedBatches" + _options.DataCacheSuffix};
  std::erase_if(keys, [this](const std::string& key) { return !_dataCache->HasDataKey(key); });
  if (keys.empty()) return;
  for (const std::string& key : keys) {
    for (const Ptr<ABatch>& batch : LoadBatches(key)) {
      if (!batch) continue;
      _batchIds->push_back(batch->ID());
      SaveBatch(batch);
    }
  }
  SaveBatchIds();
  _dataCache->Save();  // before the only copy on the disk goes
  for (const std::string& key : keys) _dataCache->DeleteKey(key);
}

void ABatchManager::SaveBatchIds() { _dataCache->SetObject(_batchesDataCacheKey, _batchIds); }

Ptr<ABatch> ABatchManager::OpenBatch() {
  // The limit is compared before the entry is added: with 2, a batch of two still takes a third,
  // and only then is it full.
  if (_batch && (_options.ItemsLimitPerBatch == 0 || _batch->Count() <= _options.ItemsLimitPerBatch)) return _batch;
  if (static_cast<int>(_batchIds->size()) >= _options.MaxBatchesToKeep) {
    ZelLog::Error(_logEmitterName, "Max batches reached, entry discarded.");
    return nullptr;
  }
  _batch = NewBatch();
  // The id is stored first: one without a batch is cleared away by the next flush, a batch without an id never.
  _batchIds->push_back(_batch->ID());
  SaveBatchIds();
  return _batch;
}

void ABatchManager::ServicesManagerInitialized() { Flush().Forget(); }

void ABatchManager::OnFocusChange(bool hasFocus) {
  _isFocusLost = !hasFocus;
  if (_isFocusLost) Flush().Forget();
}

Task<> ABatchManager::Flush() {
  if (_isFlushing || _isDisposed) co_return;
  SafeCancel(_flushTimerCancellation);
  // Entries that come during the flush must open a new batch; in the old one they could be deleted
  // along with it, unseen by the owner.
  _batch = nullptr;
  _isFlushing = true;
  try {
    co_await FlushQueue();
  } catch (...) {
    ZelLog::Exception(_logEmitterName, std::current_exception());
  }
  _isFlushing = false;
  StartTimer();
  // Comes after _isFlushing is cleared, because those who wait in FlushAll call Flush when they
  // resume. The source is swapped before it is completed, so that the next flush has a fresh one.
  std::exchange(_flushEnded, {}).SetResult();
}

Task<> ABatchManager::FlushAll() {
  if (_isFlushing) co_await _flushEnded.GetTask();
  co_await Flush();
}

Task<> ABatchManager::FlushQueue() {
  const std::vector<std::string> ids = *_batchIds;  // those that come meanwhile wait for the next flush
  for (size_t i = ids.size(); i-- > 0 && !_isDisposed;) {
    const Ptr<ABatch> batch = LoadBatch(ids[i]);
    // An id whose batch is gone or empty counts as REMOVE and is cleared without asking the owner.
    const bool hasEntries = batch && batch->Count() > 0;
    const BATCH_RESPONSE response = hasEntries ? co_await ProcessBatch(batch) : BATCH_RESPONSE::REMOVE;
    if (response == BATCH_RESPONSE::STOP_PROCESSING_QUEUE) co_return;
    if (response == BATCH_RESPONSE::RETRY) continue;
    // Done even after Dispose, since the owner has dealt with the batch and a successor would hand
    // it over again.
    _dataCache->DeleteKey(ids[i]);
    if (_isDisposed) co_return;  // the list of ids is the next manager's
    std::erase(*_batchIds, ids[i]);
    SaveBatchIds();
  }
}

Task<BATCH_RESPONSE> ABatchManager::ProcessBatch(Ptr<ABatch> batch) {
  struct UnderWay {
    std::set<std::string> ids;
  };
  auto& underWay = engine::App::Current().Static<UnderWay>().ids;
  // A manager that was disposed of may still wait for its owner's answer.
  if (!underWay.insert(batch->ID()).second) co_return BATCH_RESPONSE::RETRY;
  BATCH_RESPONSE response = BATCH_RESPONSE::RETRY;
  try {
    // Counted and stored before the call, so that an attempt that throws counts too.
    ++batch->attempts;
    SaveBatch(batch);
    response = co_await CallOwner(batch);
  } catch (...) {
    ZelLog::Exception(std::current_exception());
  }
  underWay.erase(batch->ID());
  co_return response;
}

void ABatchManager::StartTimer() {
  if (_options.TimeFrameInSeconds <= 0 || _isDisposed) return;
  // A cancelled source stays cancelled, so each timer gets its own.
  _flushTimerCancellation.emplace();
  TimedFlushTrigger(this, _flushTimerCancellation->Token()).Forget();
}

Task<> ABatchManager::TimedFlushTrigger(Ref<ABatchManager> self, engine::CancellationToken token) {
  // Without focus the flush is put off by another whole time frame.
  do {
    co_await engine::Delay(self->_options.TimeFrameInSeconds, token);
  } while (self->_isFocusLost);
  co_await self->Flush();
}

}  // namespace vantor
