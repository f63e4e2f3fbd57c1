#pragma once

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/storage/WrittenTogether.h"

namespace vantor {

// The way of one kind of events through the centre. Those under way are stored, so that the next start sends what a
// sudden end left. Where a provider stores them in its turn, they are never stored twice.
template <class T>
class EventsController : public engine::Shared {
 public:
  using Event = AnalyticsService::ProviderEvent<T>;
  EventsController(AnalyticsService& analytics, std::string dataCacheKey, Event AnalyticsService::* event)
      : _analytics(&analytics), _dataCacheKey(std::move(dataCacheKey)), _event(event) {}

  // Sends at once what is stored. After a restart of the centre those are events that still wait here.
  virtual void Start() {
    _analyticItems = _dataCache->GetObject<Items>(_dataCacheKey);
    if (!_analyticItems) _analyticItems = std::make_shared<Items>();
    if (_analyticItems->empty()) return;
    const WrittenTogether handover;
    for (const engine::Ptr<T>& item : std::exchange(*_analyticItems, {})) {
      item ? TriggerEvent(item)
           : ZelLog::Error(AnalyticsService::kEmitter, "An event stored under " + _dataCacheKey + " is damaged.");
    }
    Store();
  }

  // Ends when the event has left.
  virtual engine::Task<> Send(engine::Ptr<T> item) {
    co_await _analytics->WaitForServiceInitializationAsync();
    if (!item->HasBeenNormalized()) _analytics->NormalizeEvent(*item);
    _analyticItems->push_back(item);
    Store();
    co_await _analytics->WaitToBeReadyToProcess();
    if (std::ranges::find(*_analyticItems, item) == _analyticItems->end()) co_return;  // a restart has sent it
    const WrittenTogether handover;
    TriggerEvent(item);
    std::erase(*_analyticItems, item);
    Store();
  }

 protected:
  engine::Ref<AnalyticsService> _analytics;

 private:
  using Items = std::vector<engine::Ptr<T>>;
  void TriggerEvent(const engine::Ptr<T>& item) const { ((*_analytics).*_event).Raise(item); }
  void Store() { _dataCache->SetObject(_dataCacheKey, _analyticItems); }

  CachedService<DataCacheLocal> _dataCache;
  std::string _dataCacheKey;
  Event AnalyticsService::* _event;
  std::shared_ptr<Items> _analyticItems;
};

// User events from before the end of the start-up also leave as early copies, in case that it never ends.
class UserEventsController : public EventsController<UserEvent> {
 public:
  using EventsController::EventsController;
  void Start() override;
  engine::Task<> Send(engine::Ptr<UserEvent> item) override;
  const std::vector<engine::Ptr<UserEvent>>& EarlyAnalyticItems() const { return _earlyAnalyticItems; }

 private:
  void SendEarlyCopy(const UserEvent& item);
  std::vector<engine::Ptr<UserEvent>> _earlyAnalyticItems;
};

}  // namespace vantor
