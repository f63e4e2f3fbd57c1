/*
 * Stores events in batches and publishes each batch as one request. SendEvent gives an event to
 * the manager for everybody and, for the maker's own people, also to a second one with its own
 * cache key and topic. The managers hand their batches to ProcessEventsBatch, which waits for a
 * token, makes a message of each event and answers what is to become of the batch. Both managers
 * share one cache and one client.
 */
#include "analytics/inhouse/ZelalyticsEventsController.h"

#include "analytics/inhouse/PubSubClient.h"
#include "analytics/inhouse/ZelalyticsConfig.h"
#include "framework/analytics/IsZelkorUserStatic.h"

namespace vantor {

using engine::Ptr;

namespace {

constexpr int kItemsLimit = 60;

// After a local failure the batch is tried again, while a global one would hit the next batches
// too, so the queue stops. The default takes both success and a fatal failure: neither leaves
// anything to repeat.
BATCH_RESPONSE ResponseTo(PUB_SUB_RESPONSE outcome) {
  switch (outcome) {
    case PUB_SUB_RESPONSE::LOCAL_RETRYABLE_FAILURE:
      return BATCH_RESPONSE::RETRY;
    case PUB_SUB_RESPONSE::GLOBAL_RETRYABLE_FAILURE:
      return BATCH_RESPONSE::STOP_PROCESSING_QUEUE;
    default:
      return BATCH_RESPONSE::REMOVE;
  }
}

}  // namespace

// CreateBatchManager reads _dataCache, so the header has to declare the cache and the key before
// the managers: members are initialized in that order.
ZelalyticsEventsController::ZelalyticsEventsController(std::string batchCacheKey, engine::Ref<DataCacheLocal> dataCache,
                                                       Ptr<PubSubClient> client)
    : ZelalyticsController(std::move(client)),
      _batchCacheKey(std::move(batchCacheKey)),
      _dataCache(std::move(dataCache)),
      _normalEventsBatchManager(CreateBatchManager(_batchCacheKey, "user_events")) {
  CreateZelkorersEventsBatchManager();
}

Ptr<ZelalyticsEventsController::Events> ZelalyticsEventsController::CreateBatchManager(const std::string& batchCacheKey,
                                                                                       const char* topic) {
  // Read when a manager is made, so later changes to the settings don't reach an existing one.
  // Throws when there are none.
  const Ptr<ZelalyticsConfig> config = ZelalyticsConfig::Instance();
  const auto options = BatchOptions::WithSizeAndTimeLimit(static_cast<int>(config->batchingIntervalInSec), kItemsLimit,
                                                          batchCacheKey, static_cast<int>(config->maxBatchesToKeep),
                                                          static_cast<int>(config->batchesToDeleteAtLimit));
  // The callback keeps the topic as a bare pointer, so it has to be a literal or live as long as
  // the manager. ProcessEventsBatch takes it as a string and so has its own copy across its waits.
  return engine::New<Events>(
      _dataCache, [this, topic](const Ptr<Batch<AnalyticsEvent>>& batch) { return ProcessEventsBatch(batch, topic); },
      options, "ZelalyticsProvider");
}

// Who somebody is may be found out later.
void ZelalyticsEventsController::CreateZelkorersEventsBatchManager() {
  // Makes the manager once at most, so this can be called before every use. The longer key keeps
  // its stored batches apart from the normal ones.
  if (_zelkorersEventsBatchManager || !IsZelkorUserStatic::IsZelkorUser()) return;
  _zelkorersEventsBatchManager = CreateBatchManager(_batchCacheKey + "Zelkorers", "user_events_zelkorers");
}

void ZelalyticsEventsController::Dispose() {
  _normalEventsBatchManager->Dispose();
  if (_zelkorersEventsBatchManager) _zelkorersEventsBatchManager->Dispose();
}

void ZelalyticsEventsController::SendEvent(const AnalyticsEvent& event) {
  CreateZelkorersEventsBatchManager();
  _normalEventsBatchManager->AddToBatch(event);
  // The call at the top has made the second manager if this is true.
  if (IsZelkorUserStatic::IsZelkorUser()) _zelkorersEventsBatchManager->AddToBatch(event);
}

void ZelalyticsEventsController::SendPendingEvents() {
  // Also needed here, as batches may be stored before any event has been sent through this
  // controller.
  CreateZelkorersEventsBatchManager();
  _normalEventsBatchManager->FlushAll().Forget();
  if (_zelkorersEventsBatchManager) _zelkorersEventsBatchManager->FlushAll().Forget();
}

engine::Task<BATCH_RESPONSE> ZelalyticsEventsController::ProcessEventsBatch(Ptr<Batch<AnalyticsEvent>> batch,
                                                                            std::string topic) {
  // Asked before the messages are built: without a token no other batch could go either, so the
  // whole queue stops.
  if (!co_await pubSubClient->WaitForToken()) co_return BATCH_RESPONSE::STOP_PROCESSING_QUEUE;
  JSONArray messages;
  // The limits are applied to a copy, so the stored event stays whole for another try.
  for (const AnalyticsEvent& event : batch->Items()) messages.Add(GenerateMessageAttributesFromList(event));
  co_return ResponseTo(co_await pubSubClient->PushMessage(BodyOf(messages), std::move(topic)));
}

}  // namespace vantor
