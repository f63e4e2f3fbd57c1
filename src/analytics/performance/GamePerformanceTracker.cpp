/*
 * Collects frame times and samples of processor and memory for each named context, and reports
 * them one run later. OnFrame feeds the current context, and at intervals asks for samples and
 * puts the contexts into the data cache; a pause, quitting and a reset save them as well.
 * AsyncInit of the next run sends what it finds there and deletes it. _currentContext is null
 * while the service doesn't run, and frames and saves then do nothing.
 */
#include "analytics/performance/GamePerformanceTracker.h"

#include "analytics/performance/PerformanceContext.h"
#include "analytics/performance/SystemPerformance.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/services/ConfigGetter.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/startup/DeveloperTools.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::Ptr;

namespace {

constexpr const char* DEFAULT_CONTEXT = "default_context";
constexpr const char* LOCAL_EVENT_DATA_KEY = "game_performance_local";
constexpr const char* GAME_PERF_UI_DISPLAY_KEY = "game_perf_ui_display";

// Stands for the whole settings document, so that the section is found by its field name.
struct PerformanceDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<PerformanceDto>().Field("performance", &PerformanceDto::performance);
  }
  PerformanceSettingsDto performance;
};

// What is stored.
struct ContextPerformanceDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<ContextPerformanceDto>().Field("perfContexts", &ContextPerformanceDto::perfContexts);
  }
  std::vector<Ptr<PerformanceContext>> perfContexts;
};

}  // namespace

void GamePerformanceTrackerConfig::Describe(engine::TypeBuilder& type) {
  type.Class<GamePerformanceTrackerConfig>("Zelkor.GamePerformanceTracker.GamePerformanceTrackerConfig")
      .Base<engine::DataAsset>()
      .Field("saveEventsInterval", &GamePerformanceTrackerConfig::saveEventsInterval)
      .Field("gatherInfoInterval", &GamePerformanceTrackerConfig::gatherInfoInterval);
}

void PerformanceSettingsDto::Describe(engine::TypeBuilder& type) {
  type.Class<PerformanceSettingsDto>()
      .Field("cpuUsage", &PerformanceSettingsDto::cpuUsage)
      .Field("ramUsage", &PerformanceSettingsDto::ramUsage);
}

void GamePerformanceTracker::Describe(engine::TypeBuilder& type) {
  type.Class<GamePerformanceTracker>("Zelkor.GamePerformanceTracker.GamePerformanceTracker")
      .Base<engine::Component>()
      .Base<IService>()
      .Option("ExposeClass")
      .Property("IsPerfUiVisible", &GamePerformanceTracker::IsPerfUiVisible, &GamePerformanceTracker::SetPerfUiVisible)
      .Option("ExposeProperty");
}

// --- start and reset ---

std::vector<const engine::TypeInfo*> GamePerformanceTracker::GetDependencyClasses() const {
  auto types = ServiceTypes<AnalyticsService, DataCacheLocal>();
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(types));
  return types;
}

engine::Task<ServiceInitializationResponse> GamePerformanceTracker::AsyncInit() {
  BindService(_analytics);
  BindService(_dataCache);
  _config = ConfigGetter::GetConfigOrCreateInEditor<GamePerformanceTrackerConfig>("ZelkorServices/Analytics",
                                                                                  "GamePerformanceTracker");
  // Without an asset the defaults apply, 60 and 2 seconds, and OnFrame can use _config without a
  // check.
  if (!_config) _config = engine::New<GamePerformanceTrackerConfig>();
  _settings = IRemoteSettings::Get<PerformanceDto>().performance;
  // Nothing is awaited from here to SendEvent. A frame or pause in between could store the new
  // context over the previous run's data before that is sent.
  SetNewContext(DEFAULT_CONTEXT);
  // Looks like a no-op, but it creates the display if the stored flag says that it was left on.
  SetPerfUiVisible(IsPerfUiVisible());
  SendEvent();
  co_return ServiceInitializationResponse::Success;
}

void GamePerformanceTracker::ResetService() {
  // A reset before the start, or a second one, has nothing to save.
  if (!_currentContext) return;
  // Has to come before the clearing, since it stores what is in _contextCache.
  SaveEvent();
  _contextCache.clear();
  _currentContext = nullptr;
  _sinceSave = _sinceGather = 0;
  if (const auto display = std::exchange(_perfUi, {})) Destroy(display);
}

// --- surroundings ---

// The first visit is the record of its surrounding; later ones are added to it when they end.
void GamePerformanceTracker::SetNewContext(std::string contextName) {
  if (_currentContext) {
    const auto record = _contextCache.find(_currentContext->Name());
    // The name was entered when the context was made, so it is found. During a first visit the
    // record is the current context itself, and a merge would count it twice.
    if (record->second != _currentContext) record->second->MergeContext(*_currentContext);
  }
  _currentContext = engine::New<PerformanceContext>(contextName);
  // For a known name this changes nothing: the new context stays outside the cache until the next
  // change merges it. Gameplay for 4.5 s, Shop, then Gameplay for 2.5 s and another change give
  // one Gameplay record of 7 s.
  _contextCache.try_emplace(std::move(contextName), _currentContext);
}

// The disk gets it soon, and doesn't hold up the frame.
void GamePerformanceTracker::StoreContexts() {
  const auto set = std::make_shared<ContextPerformanceDto>();
  for (const auto& [name, context] : _contextCache) {
    if (context->ShouldContextBeTracked()) set->perfContexts.push_back(context);
  }
  _dataCache->SetObject(LOCAL_EVENT_DATA_KEY, set);
}

// Also calls Save, unlike the regular store in OnFrame, because after a pause, quitting or a reset
// there may be no later chance.
void GamePerformanceTracker::SaveEvent() {
  if (!_currentContext) return;
  StoreContexts();
  _dataCache->Save();
}

void GamePerformanceTracker::SendEvent() {
  if (!_dataCache->HasDataKey(LOCAL_EVENT_DATA_KEY)) return;
  if (const auto set = _dataCache->GetObject<ContextPerformanceDto>(LOCAL_EVENT_DATA_KEY)) {
    for (const auto& context : set->perfContexts) {
      if (context) _analytics->SendEvent("game_performance", 0, context->Parameters());
    }
  }
  // Deleted even if the object couldn't be read, so that no start sends old data again or stumbles
  // over it.
  _dataCache->DeleteKey(LOCAL_EVENT_DATA_KEY);
}

// --- frames and samples ---

void GamePerformanceTracker::OnFrame() {
  // The order matters: the flag is used up only by a frame that would have counted. A skipped
  // frame doesn't advance the two timers either.
  if (!_currentContext || std::exchange(_skipFrame, false)) return;
  // Unscaled, so that slow motion or a stopped game clock doesn't pass for a different frame rate.
  const float seconds = engine::Time().unscaledDelta;
  _currentContext->RegisterFrame(seconds);
  _sinceSave += seconds;
  _sinceGather += seconds;
  if (_sinceGather >= static_cast<float>(_config->gatherInfoInterval)) {
    // Starts from zero instead of subtracting the interval, so one long frame of 5 seconds leads
    // to one sample, not two.
    _sinceGather = 0;
    if (_settings.cpuUsage) GatherCpu(_currentContext).Forget();
    if (_settings.ramUsage) GatherRam(_currentContext).Forget();
  }
  if (_sinceSave >= static_cast<float>(_config->saveEventsInterval)) {
    _sinceSave = 0;
    StoreContexts();
  }
}

// The coroutine keeps its own pointer to the context, so a late answer goes to the context that
// asked for it. Listeners hear of it only if that context is still the current one, and so not
// after a reset. GatherRam works the same way.
engine::Task<> GamePerformanceTracker::GatherCpu(Ptr<PerformanceContext> context) {
  const std::optional<float> percent = co_await SystemPerformance::GetCpuUsage();
  if (!percent) co_return;
  const CPUUsage usage(*percent);
  context->RegisterCpu(usage);
  if (context == _currentContext) OnCpuUsageUpdated.Raise(usage);
}

engine::Task<> GamePerformanceTracker::GatherRam(Ptr<PerformanceContext> context) {
  const std::optional<float> megabytes = co_await SystemPerformance::GetRamUsage();
  if (!megabytes) co_return;
  context->RegisterRam(*megabytes);
  if (context == _currentContext) OnRamUsageUpdated.Raise(*megabytes);
}

// Only ever sets the flag: losing the focus again before the next frame must not clear it.
void GamePerformanceTracker::OnFocus(bool focus) { _skipFrame = _skipFrame || focus; }

void GamePerformanceTracker::OnPause(bool paused) {
  if (paused) {
    // Mobile systems may end a paused program without telling it, so this can be the last chance
    // to save.
    SaveEvent();
  } else {
    _skipFrame = true;
  }
}

// --- the display for developers ---

// The editor asks before the start, too.
bool GamePerformanceTracker::IsPerfUiVisible() const {
  return _dataCache && _dataCache->GetBool(GAME_PERF_UI_DISPLAY_KEY);
}

// Needs the data cache that AsyncInit binds. The flag is stored in every build, but the display is
// created only with developer tools, on the first showing; after that it is just switched on and
// off.
void GamePerformanceTracker::SetPerfUiVisible(bool isVisible) {
  _dataCache->SetBool(GAME_PERF_UI_DISPLAY_KEY, isVisible);
  if (!kDeveloperTools) return;
  if (!_perfUi && isVisible) {
    _perfUi = engine::SceneObject::Instantiate(
        engine::Content::Current().Load<engine::Template>("performance/PerfUI")->Root(), &Transform());
  }
  if (_perfUi) _perfUi->SetActive(isVisible);
}

}  // namespace vantor
