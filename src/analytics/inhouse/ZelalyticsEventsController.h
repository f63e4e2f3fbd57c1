#pragma once

#include "analytics/inhouse/ZelalyticsController.h"
#include "framework/storage/BatchManager.h"

namespace vantor {

// Gathers events of one kind in stored batches and publishes them; those of the maker's own people once more, to a
// topic of their own.
class ZelalyticsEventsController : public ZelalyticsController {
 public:
  // The key tells the stored batches of the kinds apart.
  ZelalyticsEventsController(std::string batchCacheKey, engine::Ref<DataCacheLocal> dataCache,
                             engine::Ptr<PubSubClient> client);
  void Dispose();

  void SendEvent(const AnalyticsEvent& event);
  // Publishes what is stored; nobody has to wait for it.
  void SendPendingEvents();

 private:
  using Events = BatchManager<AnalyticsEvent>;
  engine::Ptr<Events> CreateBatchManager(const std::string& batchCacheKey, const char* topic);
  void CreateZelkorersEventsBatchManager();
  engine::Task<BATCH_RESPONSE> ProcessEventsBatch(engine::Ptr<Batch<AnalyticsEvent>> batch, std::string topic);

  const std::string _batchCacheKey;
  const engine::Ref<DataCacheLocal> _dataCache;
  engine::Ptr<Events> _normalEventsBatchManager;
  engine::Ptr<Events> _zelkorersEventsBatchManager;  // none for players
};

}  // namespace vantor
