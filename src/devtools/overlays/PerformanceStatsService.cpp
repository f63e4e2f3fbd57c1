/*
 * Adds up the lengths of frames for all scenes together and for each scene but the persistent one,
 * and logs the figures at intervals. AsyncInit must bind the loading service first, as OnFrame
 * does nothing without it. OnFrame then passes frames to CollectFrame, unless something is
 * loading, and counts down to LogStats. The first entry of _stats is the total and must stay:
 * searches for a scene start at the second, and clearing empties the first without erasing it.
 */
#include "devtools/overlays/PerformanceStatsService.h"

#include <algorithm>

#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/base/LogConsole.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace {

constexpr float kLogInterval = 10;  // seconds of real time

// Of the settings of the road to the main scene, whose class belongs to the program.
std::string PersistentSceneName() {
  // Reads the field by reflection, which needs no header of its class. The type is compared before
  // the cast, since only a real string may be read as one.
  const auto config = engine::Content::Current().Load<engine::DataAsset>("ZelkorServices/Core/GameLoading");
  if (!config) return {};
  void* owner = config->Type().From(config.Get());
  const engine::FieldInfo* field = config->Type().FindField("_persistentSceneName", owner);
  const bool isText = field != nullptr && field->type == &engine::TypeOf<std::string>();
  return isText ? *static_cast<const std::string*>(field->In(owner)) : "";
}

}  // namespace

void PerformanceStatsService::Describe(engine::TypeBuilder& type) {
  type.Class<PerformanceStatsService>("Game.Core.Performance.PerformanceStatsService")
      .Base<Component>()
      .Base<IService>();
}

std::vector<const engine::TypeInfo*> PerformanceStatsService::GetDependencyClasses() const {
  return ServiceTypes<LoadingService, UIService>();
}

engine::Task<ServiceInitializationResponse> PerformanceStatsService::AsyncInit() {
  BindService(_loadingService);
  _persistentScene = PersistentSceneName();
  _logTimeLeft = kLogInterval;
  co_return ServiceInitializationResponse::Success;
}

std::string PerformanceStatsService::CurrentSceneName() {
  const auto& scene = engine::SceneWorld::Current().Active();
  return scene && !scene->Name().empty() ? scene->Name() : "Unnamed";
}

void PerformanceStatsService::OnFrame() {
  if (!_loadingService) return;
  const float seconds = engine::Time().unscaledDelta;
  if (!_loadingService->IsLoading()) CollectFrame(seconds);
  // The countdown goes on during loading, though those frames aren't collected. It restarts whole:
  // a frame of 0.3 s with 0.1 s left logs once, and the next wait is 10 s, not 9.8.
  _logTimeLeft -= seconds;
  if (_logTimeLeft > 0) return;
  LogStats();
  _logTimeLeft = kLogInterval;
}

void PerformanceStatsService::CollectFrame(float seconds) {
  _stats.front().AddFrame(seconds);
  const std::string scene = CurrentSceneName();
  // The total has taken this frame already, so time in the persistent scene counts there but gets
  // no entry of its own.
  if (scene == _persistentScene) return;
  auto stats = std::ranges::find(_stats.begin() + 1, _stats.end(), scene, &PerformanceStats::Scene);
  // The failed search stopped at the end, so a new scene is appended. Inserting invalidates
  // iterators, hence the returned one is used below.
  if (stats == _stats.end()) stats = _stats.emplace(stats, scene);
  stats->AddFrame(seconds);
}

// A scene without an entry, such as the persistent one, gives empty statistics under its name.
// Nothing is added to _stats by asking.
PerformanceStats PerformanceStatsService::CurrentSceneStats() const {
  const std::string scene = CurrentSceneName();
  const auto stats = std::ranges::find(_stats.begin() + 1, _stats.end(), scene, &PerformanceStats::Scene);
  return stats != _stats.end() ? *stats : PerformanceStats(scene);
}

void PerformanceStatsService::ClearSceneData(const std::string& sceneName) {
  if (sceneName == AggregatedStats().Scene()) _stats.front().Clear();
  const auto scenes = std::ranges::remove(_stats.begin() + 1, _stats.end(), sceneName, &PerformanceStats::Scene);
  _stats.erase(scenes.begin(), scenes.end());
}

void PerformanceStatsService::ClearAllData() {
  _stats.front().Clear();
  _stats.erase(_stats.begin() + 1, _stats.end());
}

void PerformanceStatsService::LogStats() const {
  std::string text = "Fps statistics:\n";
  for (const PerformanceStats& stats : _stats) text += stats.ToString() + "\n";
  engine::LogInfo(text);
}

}  // namespace vantor
