#pragma once

#include <memory>
#include <string>

#include "core/services/Service.h"
#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class DataCache;
class SessionTrackerService;

ENGINE_ENUM(COMPLETION_STATUS, FAIL, COMPLETE);

struct GameModeHistory {
  static void Describe(engine::TypeBuilder& type);
  std::string name;
  int lastCleared = -1;
};

// The best level that the player has cleared in each mode.
struct GameModesHistory {
  static void Describe(engine::TypeBuilder& type);
  int LastCleared(const std::string& mode) const;  // -1 when there is none
  std::vector<GameModeHistory> modes;
};

// Reports the beginning and the end of games that have a mode and a level. What the caller adds never replaces what is
// told here.
class ArcadeGameEventsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  void StartGame(std::string modeName, int level, const AnalyticsContext& customParameters = {}) {
    StartGame(std::move(modeName), level, "NONE", customParameters);
  }
  void StartGame(std::string modeName, int level, const std::string& skinName,
                 const AnalyticsContext& customParameters = {});
  void EndGameSuccess(float score, const AnalyticsContext& customParameters = {}) {
    EndGame(COMPLETION_STATUS::COMPLETE, score, "NONE", 100, customParameters);
  }
  void EndGameFailed(const std::string& deathItem, int completionRate, const AnalyticsContext& customParameters = {}) {
    EndGame(COMPLETION_STATUS::FAIL, -1, deathItem, completionRate, customParameters);
  }
  void EndGame(COMPLETION_STATUS status, float score, const std::string& deathItem, int completionRate,
               const AnalyticsContext& customParameters = {});

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void SetEventContext(AnalyticsObject& item);
  void StoreCleared();

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCache> _dataCache;
  engine::Ref<SessionTrackerService> _sessionTracker;
  std::shared_ptr<GameModesHistory> _history;
  std::string _lastModeNameStarted;
  int _lastLevelStarted = -1;
  int _timeGameStarted = 0;  // seconds of play time
};

}  // namespace vantor
