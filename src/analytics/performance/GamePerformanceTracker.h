#pragma once

#include "analytics/performance/CPUUsage.h"
#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "engine/content/DataAsset.h"
#include "engine/scene/Component.h"

namespace vantor {

class AnalyticsService;
class DataCacheLocal;
class PerformanceContext;

// The asset "ZelkorServices/Analytics/GamePerformanceTracker".
class GamePerformanceTrackerConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  int saveEventsInterval = 60;  // seconds; so is the other
  int gatherInfoInterval = 2;
};

// The section "performance" of the settings document.
struct PerformanceSettingsDto {
  static void Describe(engine::TypeBuilder& type);
  bool cpuUsage = true, ramUsage = true;  // whether they are measured
};

// Measures how smoothly the game runs, for each of the surroundings that it names. Analytics hears of a run at the next
// start: one event for each surrounding that was there long enough.
class GamePerformanceTracker : public engine::Component,
                               public IService,
                               public IServiceWithDependencies,
                               public IInitSensitiveService {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // From now on the game is in another surrounding, or there again.
  void SetNewContext(std::string contextName);

  // Samples of the current surrounding.
  engine::Event<void(const CPUUsage&)> OnCpuUsageUpdated;
  engine::Event<void(float megabytes)> OnRamUsageUpdated;

  // The display for developers, which lasts from one start to the next.
  bool IsPerfUiVisible() const;
  void SetPerfUiVisible(bool isVisible);

  void OnFrame() override;
  void OnFocus(bool focus) override;
  void OnPause(bool paused) override;
  void OnQuit() override { SaveEvent(); }

 private:
  void SendEvent();
  void StoreContexts();
  void SaveEvent();
  engine::Task<> GatherCpu(engine::Ptr<PerformanceContext> context);
  engine::Task<> GatherRam(engine::Ptr<PerformanceContext> context);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCache;
  engine::Ptr<GamePerformanceTrackerConfig> _config;
  PerformanceSettingsDto _settings;
  OrderedMap<std::string, engine::Ptr<PerformanceContext>> _contextCache;
  engine::Ptr<PerformanceContext> _currentContext;  // none unless the service runs
  engine::Ref<engine::SceneObject> _perfUi;
  float _sinceSave = 0, _sinceGather = 0;
  bool _skipFrame = false;  // the next one covers the time away
};

}  // namespace vantor
