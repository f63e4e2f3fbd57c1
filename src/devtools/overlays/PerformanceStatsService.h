#pragma once

#include <deque>

#include "core/services/Service.h"
#include "devtools/overlays/PerformanceStats.h"
#include "engine/scene/Component.h"

namespace vantor {

class LoadingService;

// Measures the frames of each scene, but for those behind a loading screen, and tells the log of them now and then.
class PerformanceStatsService : public engine::Component, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  static std::string CurrentSceneName();

  // Those of all scenes together first, then the scenes in the order in which they were seen.
  const std::deque<PerformanceStats>& AllStats() const { return _stats; }
  const PerformanceStats& AggregatedStats() const { return _stats.front(); }
  PerformanceStats CurrentSceneStats() const;
  void ClearSceneData(const std::string& sceneName);
  void ClearAllData();

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}
  void OnFrame() override;

 private:
  void CollectFrame(float seconds);
  void LogStats() const;

  std::deque<PerformanceStats> _stats{PerformanceStats("Aggregated")};
  std::string _persistentScene;  // which stands behind all others, and isn't measured on its own
  float _logTimeLeft = 0;
  engine::Ref<LoadingService> _loadingService;
};

}  // namespace vantor
