#pragma once

#include <memory>

#include "engine/base/Clock.h"
#include "framework/time/GameTimerService.h"
#include "session/tracker/PlayerActivity.h"

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class DataCache;
class OnlineDateService;

// Keeps the player's sessions: their ids and number, how long he plays, since when, and with which versions. Each start
// of the services begins a session, and so does a return after ten minutes or more.
class SessionTrackerService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr float BackgroundTimeout = 600;  // seconds out of focus that end a session
  static void Describe(engine::TypeBuilder& type);

  const std::string& SessionId() const { return _sessionId; }
  int SessionNumber() const { return _playerActivity->nbSessions; }
  engine::UtcTime SessionStartDate() const { return _sessionStartDate; }
  const std::vector<FullVersion>& VersionHistory() const { return _playerStaticData->versionHistory; }

  // In whole seconds, without the time out of focus.
  int GetSessionPlayTime();
  int GetTotalPlayTime();

  engine::UtcTime GetInstallDateUtc() const;
  engine::LocalTime GetInstallDate() const;
  int GetDaysSinceInstall() const;  // by the calendar
  int64_t GetMillisecondsTimeSinceInstall() const;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void LoadRecords();
  void TakeOverVersionHistory();
  void UpdateVersionHistory();
  void BeginSession();
  void UpdatePlayTime();
  void ResetSessionData(const std::string& reason);
  void StorePlayerActivity();
  void StorePlayerStaticData();
  void OnAppFocusChanged(bool focusIsOn);
  void OnServicesReset();
  void SetEventContext(AnalyticsObject& item);
  void SetUserPropertyContext(AnalyticsObject& item);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCache> _dataCache;
  engine::Ref<OnlineDateService> _onlineDate;
  engine::Ref<GameTimerService> _gameTimer;
  std::shared_ptr<PlayerActivity> _playerActivity;
  std::shared_ptr<PlayerStaticData> _playerStaticData;

  FOCUS_STATE _lastFocusState = FOCUS_STATE::UNKNOWN;
  double _realTimeSinceStartupAtLostFocus = -1;
  float _totalPlayTimeOnVirtualSessionStart = 0;
  float _timeOfPreviousVirtualSessions = 0;  // of this run, by the game timer
  float _currentSessionTime = 0;
  std::string _sessionId;
  engine::UtcTime _sessionStartDate;
};

}  // namespace vantor
