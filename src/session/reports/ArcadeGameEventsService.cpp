#include "session/reports/ArcadeGameEventsService.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "player/store/DataCache.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

namespace {
constexpr const char* kHistoryKey = "ArcadeGameEventsService.LastAvailableLevelByMode";
std::string OrNone(const std::string& text) { return !text.empty() ? text : "NONE"; }
}  // namespace

void GameModeHistory::Describe(engine::TypeBuilder& type) {
  type.Class<GameModeHistory>()
      .Field("name", &GameModeHistory::name)
      .Field("lastCleared", &GameModeHistory::lastCleared);
}

void GameModesHistory::Describe(engine::TypeBuilder& type) {
  type.Class<GameModesHistory>().Field("modes", &GameModesHistory::modes);
}

int GameModesHistory::LastCleared(const std::string& mode) const {
  const auto found = std::ranges::find(modes, mode, &GameModeHistory::name);
  return found != modes.end() ? found->lastCleared : -1;
}

void ArcadeGameEventsService::Describe(engine::TypeBuilder& type) {
  type.Class<ArcadeGameEventsService>("Zelkor.Analytics.ArcadeGameEventsService").Base<IService>();
}

std::vector<const engine::TypeInfo*> ArcadeGameEventsService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, DataCache, SessionTrackerService>();
}

engine::Task<ServiceInitializationResponse> ArcadeGameEventsService::AsyncInit() {
  BindService(_analytics);
  BindService(_dataCache);
  BindService(_sessionTracker);
  _history = _dataCache->GetObject<GameModesHistory>(kHistoryKey);
  if (!_history) _history = std::make_shared<GameModesHistory>();
  _analytics->AddEventContextSetter("ArcadeGameEventsService", {this, &ArcadeGameEventsService::SetEventContext});
  co_return ServiceInitializationResponse::Success;
}

void ArcadeGameEventsService::ResetService() {
  _lastModeNameStarted.clear();
  _lastLevelStarted = -1;
  _timeGameStarted = 0;
}

void ArcadeGameEventsService::StartGame(std::string modeName, int level, const std::string& skinName,
                                        const AnalyticsContext& customParameters) {
  _lastModeNameStarted = std::move(modeName);
  _lastLevelStarted = level;
  _timeGameStarted = _sessionTracker->GetTotalPlayTime();
  AnalyticsContext context = customParameters;
  context.Add({{"skin name", OrNone(skinName)}, {"last_cleared", _history->LastCleared(_lastModeNameStarted)}});
  _analytics->SendEvent("start game", context);
}

void ArcadeGameEventsService::EndGame(COMPLETION_STATUS status, float score, const std::string& deathItem,
                                      int completionRate, const AnalyticsContext& customParameters) {
  const int lastCleared = _history->LastCleared(_lastModeNameStarted);
  if (status == COMPLETION_STATUS::COMPLETE && _lastLevelStarted > lastCleared) StoreCleared();
  AnalyticsContext context = customParameters;
  context.Add({{"score", score},
               {"status", status},
               {"death_item", OrNone(deathItem)},
               {"completion", completionRate},
               {"time", static_cast<float>(_sessionTracker->GetTotalPlayTime() - _timeGameStarted)},
               {"last_cleared", lastCleared}});
  _analytics->SendEvent("end game", context);
}

void ArcadeGameEventsService::StoreCleared() {
  auto& modes = _history->modes;
  auto mode = std::ranges::find(modes, _lastModeNameStarted, &GameModeHistory::name);
  if (mode == modes.end()) mode = modes.insert(mode, {_lastModeNameStarted});
  mode->lastCleared = _lastLevelStarted;
  _dataCache->SetObject(kHistoryKey, _history, true);
}

void ArcadeGameEventsService::SetEventContext(AnalyticsObject& item) {
  if (!_lastModeNameStarted.empty()) AddParameter(item.Parameters(), "mode", _lastModeNameStarted);
  if (_lastLevelStarted >= 0) AddParameter(item.Parameters(), "level", _lastLevelStarted);
}

}  // namespace vantor
