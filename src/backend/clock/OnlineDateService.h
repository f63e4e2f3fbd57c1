#pragma once

#include <optional>

#include "core/services/Service.h"
#include "engine/base/Cancellation.h"
#include "framework/time/ADateService.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class DataCacheLocal;
class OnlineCheckerService;
class OnlineDateSettings;
class PingProxyService;
enum class OnlineStatus;

// Where the time comes from: the server in this run, nowhere yet, or the device for want of a server.
ENGINE_ENUM(ONLINE_DATE_SOURCE, SYNCED, EMULATED, LOCAL_FALLBACK);

// The server's clock, by which requirements, schedules, periodic resources and timers go. A new day, with its missions
// and goods, begins by the device's calendar: Clock::Today. What the two clocks differ by lasts from one start to the
// next. Without a network UTC goes on from the last known date, so that time without the game doesn't count. A game
// without servers goes by the device's clock.
class OnlineDateService : public ADateService,
                          public IService,
                          public IServiceWithDependencies,
                          public IServiceTimeoutOverride {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }

  ONLINE_DATE_SOURCE OnlineDateSource() const { return _source; }
  bool HasOnlineTime() const { return _source == ONLINE_DATE_SOURCE::SYNCED; }

  // Asks the server, or joins who does.
  engine::Task<> UpdateRealTime() override { return UpdateRealTime(false); }
  engine::Task<> UpdateRealTime(bool allowProxyCache);

  engine::Event<void()> OnUtcDateChanged, OnLocalDateChanged;  // a new day
  engine::Event<void()> OnlineTimeUpdateStartedEvent;
  // With the server's time minus the device's; none when it isn't known.
  engine::Event<void(std::optional<engine::Ticks>)> OnlineTimeUpdateEndedEvent;
  engine::Event<void()> OnlineTimeBackgroundEvent;  // the focus went before there was an answer

 protected:
  engine::UtcTime LastDateUtc() override;
  void SetLastDateUtc(engine::UtcTime date) override;

 private:
  engine::Task<> TryUpdateOnlineTime(bool allowProxyCache);
  engine::Task<> UpdateOnlineTime(bool allowProxyCache);
  engine::Task<std::string> GetDateFromResponseHeader(bool allowProxyCache);
  std::optional<engine::Ticks> Offset();
  void SetOffset(std::optional<engine::Ticks> offset);
  void SyncLocalDate(engine::Ticks offset);
  void TakeDeviceClock();
  engine::Task<> RaiseAtMidnight(bool isUtc, engine::CancellationToken token);
  void OnOnlineStatusChanged(OnlineStatus status);
  void OnFocusChanged(bool hasFocus);
  void SetContext(AnalyticsObject& item);

  engine::Ptr<OnlineDateSettings> _onlineDateSettings;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ref<PingProxyService> _pingProxy;
  engine::Ref<OnlineCheckerService> _onlineChecker;
  engine::Subscription _statusChanged, _focusChanged;
  std::optional<engine::UtcTime> _cachedLastDateUtc;
  engine::UtcTime _storedLastDateUtc;
  engine::Task<> _updateOnlineTimeTask;
  std::optional<engine::CancellationTokenSource> _resetCancellationTokenSource;
  ONLINE_DATE_SOURCE _source = ONLINE_DATE_SOURCE::EMULATED;
};

}  // namespace vantor
