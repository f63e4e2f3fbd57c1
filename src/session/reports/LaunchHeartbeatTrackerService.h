#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "engine/base/Cancellation.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsContext;
class AnalyticsService;
class SessionTrackerService;

// How often beats come as long as the player hasn't played longer than this.
struct HeartbeatIntervalConfigurationDto {
  static void Describe(engine::TypeBuilder& type);
  float MaximumTrackedPlaytimeSeconds() const { return maximumTrackedPlaytime * 3600; }

  int secondsBetweenHeartbeats = 60;
  float maximumTrackedPlaytime = 7200;  // hours
};

// The section "launch_heartbeat" of the remote settings.
struct LaunchHeartbeatDTO {
  static void Describe(engine::TypeBuilder& type);
  // The band with the lowest limit above the play time; none when there is none. One without an interval is no band.
  const HeartbeatIntervalConfigurationDto* TryGetConfigForPlayTime(float playtimeSeconds) const;

  bool enabled = true;
  std::vector<HeartbeatIntervalConfigurationDto> configs = {{60, 2}, {600, 4}};
};

// Tells analytics again and again that the game is in the foreground, as long as the player is new to it.
class LaunchHeartbeatTrackerService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  using ContextSetter = std::function<void(AnalyticsContext&)>;
  static void Describe(engine::TypeBuilder& type);

  // Adds to what each beat tells. In place of the one with the same key.
  void AddHeartbeatContextSetter(std::string setterKey, ContextSetter setter);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void Heartbeat();
  void StartTimer();
  void StopTimer();
  engine::Task<> BeatAfter(int seconds, engine::CancellationToken token);
  void OnApplicationFocus(bool focused);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<SessionTrackerService> _sessionTracker;
  LaunchHeartbeatDTO _config;
  std::optional<engine::CancellationTokenSource> _timer;
  engine::Subscription _focusChanged;
  OrderedMap<std::string, ContextSetter> _heartbeatPropertyContextSetters;
};

}  // namespace vantor
