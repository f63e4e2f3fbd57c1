/*
 * Counts play time and sessions, keeps them in two stored records and adds them to analytics.
 * AsyncInit loads the records, subscribes to focus and reset events and begins a session; a long
 * absence or a forced reset goes through ResetSessionData to the next one. Times come from one
 * running game timer: UpdatePlayTime subtracts what earlier sessions took, and BeginSession moves
 * that mark. So UpdatePlayTime has to run before BeginSession when a session ends, or its last
 * seconds would count for the new one.
 */
#include "session/tracker/SessionTrackerService.h"

#include <algorithm>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/clock/OnlineDateService.h"
#include "core/services/ServicesManager.h"
#include "core/services/ServicesManagerEvents.h"
#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Uuid.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/time/SessionEvents.h"
#include "player/store/DataCache.h"

namespace vantor {

using engine::Ticks;
using engine::UtcTime;

namespace {

constexpr const char* kPlayerActivityKey = "SessionTrackerService.PlayerActivity";
constexpr const char* kPlayerStaticDataKey = "SessionTrackerService.PlayerStaticData";
constexpr const char* RESET_CAUSE_BACKGROUND_TIMEOUT = "background_timeout";
constexpr const char* RESET_CAUSE_RESET_SERVICES = "reset_services";

double RealTime() { return engine::App::Current().Clock().RealTime(); }

// File times count from 1601, the clock from 1970: 134774 days lie between.
// 133'000'000'000'000'000 ticks of 100 ns are 13'300'000'000 s, and less 11'644'473'600 s that is
// 2022-06-18T04:26:40.
constexpr Ticks kFileTimeOfEpoch =
    std::chrono::sys_days(std::chrono::year(1970) / 1 / 1) - std::chrono::sys_days(std::chrono::year(1601) / 1 / 1);
int64_t ToFileTime(UtcTime time) { return (time.time_since_epoch() + kFileTimeOfEpoch).count(); }
UtcTime FromFileTime(int64_t ticks) { return UtcTime(Ticks(ticks) - kFileTimeOfEpoch); }

// 2024-03-05T14:07:09
std::string SortableText(UtcTime time) { return DateTextForAnalytics(time).substr(0, 19); }

// The record that is built from what earlier versions stored, and on a new installation from nothing.
std::shared_ptr<PlayerActivity> FirstPlayerActivity(DataCache& dataCache, UtcTime now) {
  const auto activity = std::make_shared<PlayerActivity>();
  // Without an older date the installation is now; LoadRecords stores the record at once, so that
  // later starts don't move the date.
  activity->installDateTicks = dataCache.GetLong("DateUtilitiesInstallDate", ToFileTime(now));
  activity->nbSessions = dataCache.GetInt("SessionNumberDataCache");
  activity->totalPlaytime = dataCache.GetFloat("TotalPlaytimeDataCache");
  return activity;
}

}  // namespace

void SessionTrackerService::Describe(engine::TypeBuilder& type) {
  type.Class<SessionTrackerService>("Zelkor.SessionTracker.SessionTrackerService").Base<IService>();
}

// --- start and reset ---

std::vector<const engine::TypeInfo*> SessionTrackerService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, DataCache, OnlineDateService, GameTimerService>();
}

engine::Task<ServiceInitializationResponse> SessionTrackerService::AsyncInit() {
  BindService(_analytics);
  BindService(_dataCache);
  BindService(_onlineDate);
  BindService(_gameTimer);
  // The records are null until here, and the context setters, UpdateVersionHistory and
  // BeginSession read through them.
  LoadRecords();
  // Only now, since they are called even when this start fails.
  _analytics->AddEventContextSetter("SessionTrackerService", {this, &SessionTrackerService::SetEventContext});
  _analytics->AddUserPropertyContextSetter("SessionTrackerService",
                                           {this, &SessionTrackerService::SetUserPropertyContext});
  // Before the install version is read below: on a new installation the history is empty until the
  // running version is added.
  UpdateVersionHistory();
  _gameTimer->OnFocusChanged.Add(this, &SessionTrackerService::OnAppFocusChanged);
  ServicesManagerEvents::OnForceNewSession().Add(this, &SessionTrackerService::OnServicesReset);
  BeginSession();

  // Without the Z that SetEventContext puts behind the same date.
  _analytics->SetUserProperty("install_date", SortableText(GetInstallDateUtc()));
  _analytics->SetUserProperty("install_version", _playerStaticData->InstallVersion().version);
  _analytics->SetUserProperty("install_build", _playerStaticData->InstallVersion().buildNumber);
  if (_dataCache->IsReinstall()) {
    _playerStaticData->installCount = AddSaturated(_playerStaticData->installCount, 1);
    StorePlayerStaticData();
    _analytics->SendEvent("user_reinstall", 0, {{"install_count", _playerStaticData->installCount}});
  }
  co_return ServiceInitializationResponse::Success;
}

void SessionTrackerService::ResetService() {
  // The timer isn't bound yet when a reset comes before the first start. The times stay in the
  // members, since BeginSession of the next start still needs them.
  if (_gameTimer) _gameTimer->OnFocusChanged.Remove(this, &SessionTrackerService::OnAppFocusChanged);
  ServicesManagerEvents::OnForceNewSession().Remove(this, &SessionTrackerService::OnServicesReset);
  _lastFocusState = FOCUS_STATE::UNKNOWN;  // it may change before the next start
}

void SessionTrackerService::LoadRecords() {
  _playerActivity = _dataCache->GetObject<PlayerActivity>(kPlayerActivityKey);
  if (!_playerActivity) {
    _playerActivity = FirstPlayerActivity(*_dataCache, _onlineDate->UtcNow());
    StorePlayerActivity();
  }
  float& playtime = _playerActivity->totalPlaytime;
  // Written as a negation so that NaN, for which both comparisons are false, ends as 0 too.
  if (!(playtime >= 0 && playtime < 1e9f)) playtime = 0;  // damaged
  _playerStaticData = _dataCache->GetObject<PlayerStaticData>(kPlayerStaticDataKey);
  if (!_playerStaticData) {
    _playerStaticData = std::make_shared<PlayerStaticData>();
    // The activity record has to be loaded first, as the new static record takes its date and its
    // version list from there.
    _playerStaticData->installDateTicks = _playerActivity->installDateTicks;
    TakeOverVersionHistory();
  }
}

// Earlier versions kept it in the other record.
void SessionTrackerService::TakeOverVersionHistory() {
  // Emptied while it's read, so the activity record is stored without the list from the next
  // StorePlayerActivity on.
  const auto stored = std::exchange(_playerActivity->versionsHistory, {});
  if (stored.empty()) return;
  engine::LogInfo("Transferring static datas.");
  auto& history = _playerStaticData->versionHistory;
  for (const FullVersion& version : stored) {
    // Compares with the whole list, as equal versions need not be neighbours; the first one keeps
    // its place.
    if (std::ranges::find(history, version) == history.end()) history.push_back(version);
  }
  engine::LogInfo(
      engine::Format("playerActivity.versionsHistory.Count:{0} - versionSet.Count:{1}", stored.size(), history.size()));
}

void SessionTrackerService::UpdateVersionHistory() {
  auto& history = _playerStaticData->versionHistory;
  // Removes only equal neighbours: A, A, B, A becomes A, B, A.
  history.erase(std::ranges::unique(history).begin(), history.end());
  FullVersion running{ApplicationIdStatic::Version(), ApplicationIdStatic::BuildNumber()};
  if (_playerStaticData->IsVersionOrBuildNumberDifferent(running)) history.push_back(std::move(running));
  // Runs at each start, which also writes a record that LoadRecords has just made.
  StorePlayerStaticData();
}

void SessionTrackerService::StorePlayerActivity() { _dataCache->SetObject(kPlayerActivityKey, _playerActivity, true); }
void SessionTrackerService::StorePlayerStaticData() {
  _dataCache->SetObject(kPlayerStaticDataKey, _playerStaticData, true);
}

// --- sessions ---

void SessionTrackerService::BeginSession() {
  // After 50 s of play the mark goes from 0 to 50; with the timer at 57 the new session has 7 s
  // and the total is 50 + 7.
  _timeOfPreviousVirtualSessions += std::exchange(_currentSessionTime, 0);
  _totalPlayTimeOnVirtualSessionStart = _playerActivity->totalPlaytime;
  _sessionId = engine::NewUuid();
  // A count that has reached the largest int stays there and doesn't wrap to a negative one.
  _playerActivity->nbSessions = AddSaturated(_playerActivity->nbSessions, 1);
  _sessionStartDate = _onlineDate->UtcNow();
  StorePlayerActivity();
  _analytics->SetUserProperty("nb_sessions", _playerActivity->nbSessions);
  _analytics->SetUserProperty("last_session_date", SortableText(_sessionStartDate) + "Z");
}

void SessionTrackerService::ResetSessionData(const std::string& reason) {
  UpdatePlayTime();
  BeginSession();
  // Last, so that those who listen find the new id and number already in place.
  SessionEvents::TriggerSessionRestart(reason);
}

void SessionTrackerService::OnServicesReset() { ResetSessionData(RESET_CAUSE_RESET_SERVICES); }

void SessionTrackerService::OnAppFocusChanged(bool focusIsOn) {
  const FOCUS_STATE state = focusIsOn ? FOCUS_STATE::ON : FOCUS_STATE::OFF;
  // Repeated reports of one state end here; UNKNOWN equals neither, so the first report after a
  // start passes.
  if (std::exchange(_lastFocusState, state) == state) return;
  // Real time, since the game timer doesn't count while the game is out of focus. 599 s away keep
  // the session, 600 s end it.
  const double now = RealTime();
  if (!focusIsOn) {
    _realTimeSinceStartupAtLostFocus = now;
    // Stores the time as well, since a game in the background may be ended without another call.
    UpdatePlayTime();
  } else if (_realTimeSinceStartupAtLostFocus > 0 && now - _realTimeSinceStartupAtLostFocus >= BackgroundTimeout) {
    // -1 means that there is no loss of focus to measure from, as at the beginning.
    _realTimeSinceStartupAtLostFocus = -1;
    ResetSessionData(RESET_CAUSE_BACKGROUND_TIMEOUT);
  }
  // After the reset, so that session_start comes before gain_focus in analytics.
  SessionEvents::TriggerFocusChanged(focusIsOn);
}

// --- times ---

void SessionTrackerService::UpdatePlayTime() {
  // Not the time since the timer's reset, which may come earlier than the one of this service.
  _currentSessionTime = _gameTimer->GetPlaytimeSinceStartup() - _timeOfPreviousVirtualSessions;
  // Computed from the total at the start of the session and not added to the old total, so
  // repeated calls don't count a second twice.
  _playerActivity->totalPlaytime = _currentSessionTime + _totalPlayTimeOnVirtualSessionStart;
  StorePlayerActivity();
}

// More than a getter: it brings the activity record up to date and stores it. Fractions are cut
// off, so 100.5 s give 100.
int SessionTrackerService::GetSessionPlayTime() {
  UpdatePlayTime();
  return static_cast<int>(_currentSessionTime);
}
int SessionTrackerService::GetTotalPlayTime() {
  UpdatePlayTime();
  return static_cast<int>(_playerActivity->totalPlaytime);
}

UtcTime SessionTrackerService::GetInstallDateUtc() const { return FromFileTime(_playerActivity->installDateTicks); }
engine::LocalTime SessionTrackerService::GetInstallDate() const {
  const UtcTime date = GetInstallDateUtc();
  // The offset is that of the installation's date, not of today, which matters where summer time
  // changes it.
  return engine::LocalTime(date.time_since_epoch() + engine::App::Current().Clock().UtcOffset(date));
}
int SessionTrackerService::GetDaysSinceInstall() const {
  using std::chrono::days;
  using std::chrono::floor;
  // Both are cut to midnight before they are subtracted: installed at 23:30, the player is at day
  // 1 half an hour later.
  return static_cast<int>((floor<days>(_onlineDate->Now()) - floor<days>(GetInstallDate())).count());
}
int64_t SessionTrackerService::GetMillisecondsTimeSinceInstall() const {
  // Needs the 64 bits: an int of 32 bits would overflow after less than 25 days.
  return std::chrono::duration_cast<std::chrono::milliseconds>(_onlineDate->UtcNow() - GetInstallDateUtc()).count();
}

// --- what analytics learns ---

void SessionTrackerService::SetEventContext(AnalyticsObject& item) {
  // Gives the event the times of its own moment, so adding the context also stores the activity
  // record.
  UpdatePlayTime();
  auto& parameters = item.Parameters();
  AddParameter(parameters, "session_play_time", static_cast<int>(_currentSessionTime));
  AddParameter(parameters, "total_play_time", static_cast<int>(_playerActivity->totalPlaytime));
  AddParameter(parameters, "session_id", _sessionId);
  AddParameter(parameters, "session_number", SessionNumber());
  AddParameter(parameters, "install_date", SortableText(GetInstallDateUtc()) + "Z");
  AddParameter(parameters, "install_version", _playerStaticData->InstallVersion().version);
}

void SessionTrackerService::SetUserPropertyContext(AnalyticsObject& item) {
  AddParameter(item.Parameters(), "session_number", SessionNumber());
}

}  // namespace vantor
