#include "session/reports/LaunchHeartbeatTrackerService.h"

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "core/services/ServicesManager.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

namespace {

// What of the remote settings is read here.
struct RemoteSettingsDTO {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<RemoteSettingsDTO>("Zelkor.Analytics.LaunchHeartbeat.RemoteSettingsDTO")
        .Field("launch_heartbeat", &RemoteSettingsDTO::launch_heartbeat);
  }
  LaunchHeartbeatDTO launch_heartbeat;
};

}  // namespace

void HeartbeatIntervalConfigurationDto::Describe(engine::TypeBuilder& type) {
  type.Class<HeartbeatIntervalConfigurationDto>()
      .Field("secondsBetweenHeartbeats", &HeartbeatIntervalConfigurationDto::secondsBetweenHeartbeats)
      .Field("maximumTrackedPlaytime", &HeartbeatIntervalConfigurationDto::maximumTrackedPlaytime);
}

void LaunchHeartbeatDTO::Describe(engine::TypeBuilder& type) {
  type.Class<LaunchHeartbeatDTO>()
      .Field("enabled", &LaunchHeartbeatDTO::enabled)
      .Field("configs", &LaunchHeartbeatDTO::configs);
}

const HeartbeatIntervalConfigurationDto* LaunchHeartbeatDTO::TryGetConfigForPlayTime(float playtimeSeconds) const {
  const HeartbeatIntervalConfigurationDto* best = nullptr;
  for (const auto& band : configs) {
    if (band.secondsBetweenHeartbeats <= 0 || !(band.MaximumTrackedPlaytimeSeconds() > playtimeSeconds)) continue;
    if (best == nullptr || band.maximumTrackedPlaytime < best->maximumTrackedPlaytime) best = &band;
  }
  return best;
}

void LaunchHeartbeatTrackerService::Describe(engine::TypeBuilder& type) {
  type.Class<LaunchHeartbeatTrackerService>("Zelkor.Analytics.LaunchHeartbeat.LaunchHeartbeatTrackerService")
      .Base<IService>();
}

void LaunchHeartbeatTrackerService::AddHeartbeatContextSetter(std::string setterKey, ContextSetter setter) {
  _heartbeatPropertyContextSetters.insert_or_assign(std::move(setterKey), std::move(setter));
}

std::vector<const engine::TypeInfo*> LaunchHeartbeatTrackerService::GetDependencyClasses() const {
  auto types = ServiceTypes<AnalyticsService, SessionTrackerService>();
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(types));
  return types;
}

engine::Task<ServiceInitializationResponse> LaunchHeartbeatTrackerService::AsyncInit() {
  BindService(_analytics);
  BindService(_sessionTracker);
  _config = IRemoteSettings::Get<RemoteSettingsDTO>().launch_heartbeat;
  if (_config.enabled && _config.TryGetConfigForPlayTime(_sessionTracker->GetTotalPlayTime()) != nullptr) {
    StartTimer();
    ServicesManagerEvents::OnServicesInitialized().Add(this, &LaunchHeartbeatTrackerService::Heartbeat);
    _focusChanged =
        engine::App::Current().FocusChanged.Subscribe(this, &LaunchHeartbeatTrackerService::OnApplicationFocus);
  }
  co_return ServiceInitializationResponse::Success;
}

void LaunchHeartbeatTrackerService::ResetService() {
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &LaunchHeartbeatTrackerService::Heartbeat);
  _focusChanged.Dispose();
  StopTimer();
}

void LaunchHeartbeatTrackerService::Heartbeat() {
  if (_config.TryGetConfigForPlayTime(_sessionTracker->GetTotalPlayTime()) == nullptr) return ResetService();
  AnalyticsContext context;
  for (const auto& [key, setter] : _heartbeatPropertyContextSetters) setter(context);
  _analytics->SendEvent("launch_heart_beat", context);
  if (engine::App::Current().HasFocus()) StartTimer();
}

// From now on: what was left of the last interval doesn't count.
void LaunchHeartbeatTrackerService::StartTimer() {
  StopTimer();
  const auto* band = _config.TryGetConfigForPlayTime(_sessionTracker->GetTotalPlayTime());
  if (band == nullptr) return;
  _timer.emplace();
  BeatAfter(band->secondsBetweenHeartbeats, _timer->Token()).Forget();
}

void LaunchHeartbeatTrackerService::StopTimer() {
  if (const auto timer = std::exchange(_timer, {})) timer->Cancel();
}

engine::Task<> LaunchHeartbeatTrackerService::BeatAfter(int seconds, engine::CancellationToken token) {
  co_await engine::Delay(seconds, token);
  Heartbeat();
}

void LaunchHeartbeatTrackerService::OnApplicationFocus(bool focused) { focused ? StartTimer() : StopTimer(); }

}  // namespace vantor
