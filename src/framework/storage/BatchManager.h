#pragma once

#include <optional>

#include "core/services/ServicesManagerEvents.h"
#include "engine/base/Cancellation.h"
#include "engine/base/Uuid.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

// What becomes of a batch that was processed.
ENGINE_ENUM(BATCH_RESPONSE, REMOVE, RETRY, STOP_PROCESSING_QUEUE);

// What batches have in common, whatever their entries are.
class ABatch : public engine::Shared {
 public:
  const std::string& ID() const { return id; }
  int Attempts() const { return attempts; }
  virtual int Count() const = 0;

 protected:
  friend class ABatchManager;
  std::string id = engine::NewUuid();
  int attempts = 0;  // those that have begun
};

template <class T>
class Batch : public ABatch {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Batch>()
        .Field("itemsToBatch", &Batch::itemsToBatch)
        .Field("id", &Batch::id)
        .Field("attempts", &Batch::attempts);
  }
  const std::vector<T>& Items() const { return itemsToBatch; }
  int Count() const override { return static_cast<int>(itemsToBatch.size()); }
  void Add(T item) { itemsToBatch.push_back(std::move(item)); }

 private:
  std::vector<T> itemsToBatch;
};

struct BatchOptions {
  // The time frame is cut at 90 seconds, the number of batches at 50000. Both limits at 0 throw, and so does an empty
  // suffix. Nothing is deleted to make room: the last argument is there for those who still give it.
  static BatchOptions WithSizeAndTimeLimit(int timeFrameInSeconds, int itemsLimitPerBatch, std::string dataCacheSuffix,
                                           int maxBatchesToKeep = 5000, int amountToDeleteOnMaxReached = 50);
  static BatchOptions WithTimeLimitOnly(int timeFrameInSeconds, std::string dataCacheSuffix,
                                        int maxBatchesToKeep = 5000, int amountToDeleteOnMaxReached = 50) {
    return WithSizeAndTimeLimit(timeFrameInSeconds, 0, std::move(dataCacheSuffix), maxBatchesToKeep);
  }
  static BatchOptions WithSizeLimitOnly(int itemsLimitPerBatch, std::string dataCacheSuffix,
                                        int maxBatchesToKeep = 5000, int amountToDeleteOnMaxReached = 50) {
    return WithSizeAndTimeLimit(0, itemsLimitPerBatch, std::move(dataCacheSuffix), maxBatchesToKeep);
  }

  int TimeFrameInSeconds = 0;   // between flushes; 0 for no timer
  int ItemsLimitPerBatch = 0;   // a batch that has more is full; 0 for no limit
  std::string DataCacheSuffix;  // tells the managers of a store apart
  int MaxBatchesToKeep = 0;     // from then on entries that need a new batch are refused
};

// What managers do whatever their entries are.
class ABatchManager : public engine::Shared {
 public:
  ~ABatchManager() override;

  // Hands the stored batches over, the newest first. Joins nothing: while a flush runs, another one ends at once.
  engine::Task<> Flush();
  // The same for all that is there now: a flush that runs doesn't see what has come since it began, so this waits for
  // it.
  engine::Task<> FlushAll();
  // The end of all flushes but for the batch under way. Another manager may then take over what is stored.
  void Dispose();

 protected:
  ABatchManager(engine::Ref<DataCacheLocal> dataCache, BatchOptions options, std::string logEmitterName);
  void Start();
  engine::Ptr<ABatch> OpenBatch();  // none, after a word to the log, when there is no place for an entry

  const engine::Ref<DataCacheLocal> _dataCache;

 private:
  virtual engine::Ptr<ABatch> NewBatch() const = 0;
  virtual engine::Ptr<ABatch> LoadBatch(const std::string& id) const = 0;  // none when it can't be read
  virtual std::vector<engine::Ptr<ABatch>> LoadBatches(const std::string& key) const = 0;
  virtual void SaveBatch(const engine::Ptr<ABatch>& batch) const = 0;
  virtual engine::Task<BATCH_RESPONSE> CallOwner(const engine::Ptr<ABatch>& batch) const = 0;

  void Migrate();
  void SaveBatchIds();
  void ServicesManagerInitialized();
  void OnFocusChange(bool hasFocus);
  engine::Task<> FlushQueue();
  engine::Task<BATCH_RESPONSE> ProcessBatch(engine::Ptr<ABatch> batch);
  void StartTimer();
  static engine::Task<> TimedFlushTrigger(engine::Ref<ABatchManager> self, engine::CancellationToken token);

  const BatchOptions _options;
  const std::string _batchesDataCacheKey, _logEmitterName;
  engine::Ptr<ABatch> _batch;  // the one that takes new entries
  std::shared_ptr<std::vector<std::string>> _batchIds;
  std::optional<engine::CancellationTokenSource> _flushTimerCancellation;
  bool _isFocusLost = false, _isFlushing = false, _isDisposed = false;
  engine::TaskCompletionSource<> _flushEnded;
};

// Collects entries in batches that last from one start to the next, until its owner's function has dealt with them. It
// is called for each batch when the start-up of the services has ended, when the application loses focus, and after
// each time frame.
template <class T>
class BatchManager final : public ABatchManager {
 public:
  // An error counts as RETRY.
  using ProcessBatchFunction = std::function<engine::Task<BATCH_RESPONSE>(engine::Ptr<Batch<T>>)>;

  BatchManager(engine::Ref<DataCacheLocal> dataCache, ProcessBatchFunction processBatchFunction, BatchOptions options,
               std::string logEmitterName)
      : ABatchManager(std::move(dataCache), std::move(options), std::move(logEmitterName)),
        _processBatchFunction(std::move(processBatchFunction)) {
    if (!_processBatchFunction) throw engine::ArgumentError("No processBatchFunction has been provided");
    Start();
  }

  // The id of the batch that took the entry; empty when it was refused.
  std::string AddToBatch(T entry) {
    const auto batch = engine::As<Batch<T>>(OpenBatch());
    if (!batch) return {};
    batch->Add(std::move(entry));
    SaveBatch(batch);
    return batch->ID();
  }

 private:
  engine::Ptr<ABatch> NewBatch() const override { return engine::New<Batch<T>>(); }
  engine::Ptr<ABatch> LoadBatch(const std::string& id) const override { return _dataCache->GetObject<Batch<T>>(id); }
  std::vector<engine::Ptr<ABatch>> LoadBatches(const std::string& key) const override {
    const auto batches = _dataCache->GetObject<std::vector<engine::Ptr<Batch<T>>>>(key);
    if (!batches) return {};
    return {batches->begin(), batches->end()};
  }
  void SaveBatch(const engine::Ptr<ABatch>& batch) const override {
    _dataCache->SetObject(batch->ID(), engine::As<Batch<T>>(batch));
  }
  engine::Task<BATCH_RESPONSE> CallOwner(const engine::Ptr<ABatch>& batch) const override {
    return _processBatchFunction(engine::As<Batch<T>>(batch));
  }

  const ProcessBatchFunction _processBatchFunction;
};

}  // namespace vantor
