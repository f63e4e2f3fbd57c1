/*
 * Keeps the game's date by the Date header of a server's answer. AsyncInit starts from the stored
 * offset between server and device if there is one, and otherwise waits for UpdateRealTime, which
 * runs one TryUpdateOnlineTime at a time. That asks the server, stores the offset and sets the
 * clocks, or falls back on the device's clock when no offset is known. Until the source is SYNCED,
 * a return of the focus or of the network asks again. Two loops raise the events of a new day
 * until ResetService cancels them.
 */
#include "backend/clock/OnlineDateService.h"

#include <ctime>
#include <limits>

#include "backend/clock/OnlineDateSettings.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/PingProxyService.h"
#include "core/async/TasksExtensions.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::Task;
using engine::Ticks;
using engine::UtcTime;

namespace {

constexpr const char* kEmitter = "OnlineDateService";
constexpr const char* kOffsetKey = "OnlineDateService.DiffTimeSpan";
constexpr const char* kLastDateUtcKey = "OnlineDataService.LastDateUtc";
// Lies outside the range that StoredTicks accepts, so a key that was never written and one cleared
// by SetOffset both read as no value.
constexpr int64_t kNone = std::numeric_limits<int64_t>::min();
constexpr double DebugStateClockTimeout = 2;  // seconds
constexpr int kLongestWait = 60;              // seconds, since the clock may be set while one waits for midnight
constexpr Ticks kStoredSteps = std::chrono::seconds(1);
// A server that tells an earlier date is a router whose clock was never set.
constexpr UtcTime kOldestDate = std::chrono::sys_days(std::chrono::year(2026) / 1 / 1);
constexpr Ticks kMostStored = std::chrono::years(1000);  // what is beyond was damaged
// Stored dates count from here.
constexpr UtcTime kFileTimeEpoch = std::chrono::sys_days(std::chrono::year(1601) / 1 / 1);

const engine::Clock& DeviceClock() { return engine::App::Current().Clock(); }

// "Tue, 15 Nov 1994 08:12:31 GMT"
std::optional<UtcTime> ParseHttpDate(const std::string& text) {
  // The format ends before the zone, so what strptime leaves over must be " GMT" or nothing. "Sun,
  // 04 Jan" breaks off before the year and gives no date. timegm takes the parts as UTC, where
  // mktime would apply the device's zone.
  tm parts{};
  const char* end = strptime(text.c_str(), "%a, %d %b %Y %H:%M:%S", &parts);
  if (end == nullptr || (*end != '\0' && std::string_view(end) != " GMT")) return std::nullopt;
  return UtcTime(std::chrono::seconds(timegm(&parts)));
}

bool HasServer() {
  // A missing config counts as having no server, and TryUpdateOnlineTime then takes the device's
  // clock without a request.
  const auto config = PingProxyConfig::Instance();
  return config && !config->OfflineMode();
}

std::optional<Ticks> StoredTicks(DataCacheLocal& store, const char* key) {
  const Ticks ticks(store.GetLong(key, kNone));
  return ticks > -kMostStored && ticks < kMostStored ? std::optional(ticks) : std::nullopt;
}

}  // namespace

void OnlineDateService::Describe(engine::TypeBuilder& type) {
  type.Class<OnlineDateService>("Zelkor.Date.Utilities.OnlineDateService").Base<IService>();
}

std::vector<const engine::TypeInfo*> OnlineDateService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, DataCacheLocal, PingProxyService, OnlineCheckerService>();
}

Task<ServiceInitializationResponse> OnlineDateService::AsyncInit() {
  _onlineDateSettings = OnlineDateSettings::Instance();
  if (!_onlineDateSettings) throw engine::InvalidOperationError("The clock has no settings.");
  BindService(_analytics);
  BindService(_dataCacheLocal);
  BindService(_pingProxy);
  BindService(_onlineChecker);
  // Added before the return for MANUAL below, so events get their date in that mode too.
  _analytics->AddEventContextSetter(kEmitter, {this, &OnlineDateService::SetContext});
  // In this mode the start asks no server, follows neither focus nor network and runs no midnight
  // loops. The time is fetched when UpdateRealTime is called.
  if (_onlineDateSettings->_serviceUpdateState == ServiceUpdateStateEnum::MANUAL) {
    co_return ServiceInitializationResponse::Success;
  }

  _statusChanged = _onlineChecker->OnOnlineStatusChanged.Subscribe(this, &OnlineDateService::OnOnlineStatusChanged);
  _focusChanged = engine::App::Current().FocusChanged.Subscribe(this, &OnlineDateService::OnFocusChanged);
  // An offset from an earlier run lets the start go on at once while the server is asked in the
  // background. Without one the start waits for the answer, and fails if there is still no offset,
  // as when _forceOnlineSyncOnFirstSession rules out the device's clock.
  if (const auto offset = Offset()) {
    SyncLocalDate(*offset);
    UpdateRealTime().Forget();
  } else {
    co_await UpdateRealTime(true);
    if (!Offset()) co_return ServiceInitializationResponse::Failure;
  }
  // Each start needs a new source, since ResetService cancels the one before.
  const engine::CancellationToken reset = _resetCancellationTokenSource.emplace().Token();
  RaiseAtMidnight(true, reset).Forget();
  RaiseAtMidnight(false, reset).Forget();
  co_return ServiceInitializationResponse::Success;
}

void OnlineDateService::ResetService() {
  SafeCancel(_resetCancellationTokenSource);
  _statusChanged.Dispose();
  _focusChanged.Dispose();
}

// --- asking the server ---

Task<> OnlineDateService::UpdateRealTime(bool allowProxyCache) {
  // Callers that come during a request share its task, so their own allowProxyCache has no effect.
  if (!_updateOnlineTimeTask || _updateOnlineTimeTask.IsCompleted()) {
    _updateOnlineTimeTask = TryUpdateOnlineTime(allowProxyCache);
  }
  return _updateOnlineTimeTask;
}

Task<> OnlineDateService::TryUpdateOnlineTime(bool allowProxyCache) {
  OnlineTimeUpdateStartedEvent.Raise();
  if (!HasServer()) {
    TakeDeviceClock();
    OnlineTimeUpdateEndedEvent.Raise(Ticks(0));
    co_return;
  }
  if (co_await _onlineChecker->IsOnline()) {
    // An exception is logged and stops here, so that the ended event is still raised and the
    // fallback below gets its turn.
    try {
      co_await UpdateOnlineTime(allowProxyCache);
    } catch (...) {
      ZelLog::Exception(kEmitter, std::current_exception());
    }
  }
  // This may be the offset of an earlier run, which outlives a failed request. The device's clock
  // is taken only when there is none, after the event has told its listeners so.
  const auto offset = Offset();
  if (offset) SyncLocalDate(*offset);
  OnlineTimeUpdateEndedEvent.Raise(offset);
  if (!offset && !_onlineDateSettings->_forceOnlineSyncOnFirstSession) TakeDeviceClock();
}

void OnlineDateService::TakeDeviceClock() {
  // A stored zero is a known offset, so the next start won't wait for the server. The source below
  // isn't SYNCED, so focus and network go on causing requests.
  SetOffset(Ticks(0));
  SetUtcClock(DeviceClock().UtcNow());
  _source = ONLINE_DATE_SOURCE::LOCAL_FALLBACK;
  SyncLocalDate(Ticks(0));
}

Task<> OnlineDateService::UpdateOnlineTime(bool allowProxyCache) {
  const double end = DeviceClock().RealTime() + DebugStateClockTimeout;
  // Passes at once unless the state is WAITING_FOR_CLOCK, and then holds for about two seconds at
  // most.
  co_await engine::Until([settings = _onlineDateSettings, end] {
    return settings->_debugState != DebugStateEnum::WAITING_FOR_CLOCK || DeviceClock().RealTime() >= end;
  });
  if (_onlineDateSettings->_debugState == DebugStateEnum::FAILURE) co_return SetOffset(std::nullopt);
  if (_onlineDateSettings->_debugState == DebugStateEnum::SUCCESS) co_return SetOffset(Ticks(0));

  const auto date = ParseHttpDate(co_await GetDateFromResponseHeader(allowProxyCache));
  // An unreadable or too early date leaves the stored offset and the source as they were.
  if (!date || *date < kOldestDate) co_return;
  SetUtcClock(*date);
  // With the server at 13:20:24 on 4 January and the device at noon on 1 January, the offset is 3
  // days, 1 hour, 20 minutes and 24 seconds.
  SetOffset(*date - DeviceClock().UtcNow());
  _source = ONLINE_DATE_SOURCE::SYNCED;
}

Task<std::string> OnlineDateService::GetDateFromResponseHeader(bool allowProxyCache) {
  // Counting starts at 0, so a retry count of 3 allows four pings, and a delay of 200 puts 0.2
  // seconds before each one after the first. Retries bypass the proxy's cache. A successful answer
  // without a Date header ends the attempts as well.
  for (int retryCount = 0; co_await _onlineChecker->IsOnline(); ++retryCount) {
    if (retryCount > 0) co_await engine::Delay(_onlineDateSettings->_delayBetweenRetries / 1000.0);
    const auto response = co_await _pingProxy->PingAsync(allowProxyCache && retryCount == 0);
    if (response->Result == PingResult::Success) {
      const auto date = response->Headers.find("Date");
      co_return date != response->Headers.end() ? date->second : "";
    }
    if (retryCount >= _onlineDateSettings->_onlineCheckRetryCount) break;
  }
  co_return "";
}

void OnlineDateService::OnOnlineStatusChanged(OnlineStatus status) {
  if (status == OnlineStatus::ONLINE && !HasOnlineTime()) UpdateRealTime().Forget();
}

void OnlineDateService::OnFocusChanged(bool hasFocus) {
  // Once the server has answered in this run, the focus causes no more requests or events.
  if (HasOnlineTime()) return;
  if (hasFocus) {
    UpdateRealTime().Forget();
  } else {
    OnlineTimeBackgroundEvent.Raise();
  }
}

// --- what is stored ---

std::optional<Ticks> OnlineDateService::Offset() { return StoredTicks(*_dataCacheLocal, kOffsetKey); }
void OnlineDateService::SetOffset(std::optional<Ticks> offset) {
  _dataCacheLocal->SetLong(kOffsetKey, offset ? offset->count() : kNone);
}

UtcTime OnlineDateService::LastDateUtc() {
  // The store is read on the first call after it was bound. As long as it holds no valid date, the
  // default UtcTime is returned and the next call looks again.
  if (!_cachedLastDateUtc && _dataCacheLocal) {
    const auto stored = StoredTicks(*_dataCacheLocal, kLastDateUtcKey);
    if (stored) _cachedLastDateUtc = _storedLastDateUtc = kFileTimeEpoch + *stored;
  }
  return _cachedLastDateUtc.value_or(UtcTime());
}
void OnlineDateService::SetLastDateUtc(UtcTime date) {
  if (!_dataCacheLocal) return;  // the stored date comes first
  // The cache takes each date, the store only one that is a second or more from the last written,
  // in either direction. Small steps add up: at 0.4 and 0.8 seconds nothing is written, at 1.2 it
  // is.
  _cachedLastDateUtc = date;
  // Not for every frame that reads the clock.
  if (std::chrono::abs(date - _storedLastDateUtc) < kStoredSteps) return;
  _storedLastDateUtc = date;
  _dataCacheLocal->SetLong(kLastDateUtcKey, (date - kFileTimeEpoch).count());
}

void OnlineDateService::SyncLocalDate(Ticks offset) {
  // The device's time zone is kept and the offset corrects its clock: a local time of 14:00 with
  // an offset of ten minutes gives 14:10.
  SetLocalClock(DeviceClock().LocalNow() + offset);
  TriggerOnTimeUpdated();
}

// --- days ---

Task<> OnlineDateService::RaiseAtMidnight(bool isUtc, engine::CancellationToken token) {
  const auto today = [&] { return isUtc ? DaysFromEpochUtc() : DaysFromEpoch(); };
  for (int64_t day = today();;) {
    const int left = isUtc ? GetSecondsLeftTodayUtc() : GetSecondsLeftToday();
    // The added second carries the wait past midnight. At 23:58:30 there are 90 seconds left, so
    // the first wait is cut to 60 and the second takes 30 + 1. ResetService cancels the token that
    // each wait is given.
    co_await engine::Delay(std::min(left + 1, kLongestWait), token);
    if (std::exchange(day, today()) != day) (isUtc ? OnUtcDateChanged : OnLocalDateChanged).Raise();
  }
}

void OnlineDateService::SetContext(AnalyticsObject& item) {
  // The date is that of the moment recorded in the item, not of this call, so an event that had to
  // wait for its context keeps its own time.
  const std::string date = DateTextForAnalytics(GetUtcDateAtSecondsSinceStartup(item.RealTimeSinceStartup(), false));
  AddParameter(item.Parameters(), "online_date", date);
  AddParameter(item.Parameters(), "online_date_source", _source);
  AddParameter(item.Attributes(), "online_date", date);
}

}  // namespace vantor
