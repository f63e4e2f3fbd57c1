#pragma once

#include <optional>
#include <string_view>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// One attempt to initialise a service. Times are seconds of real time since the application's start; -1 means not yet.
struct ServiceInitStats {
  static void Describe(engine::TypeBuilder& type);

  std::string name;
  float startTime = -1, endTime = -1;
  bool isInteractive = false;
  float interactionStartTime = -1, interactionEndTime = -1;  // the first one of the attempt
  ServiceStatus status = ServiceStatus::NOT_STARTED;
  ServiceInitializationResponse response = ServiceInitializationResponse::NotStarted;

  float Duration() const { return Between(startTime, endTime); }
  float InteractionDuration() const { return Between(interactionStartTime, interactionEndTime); }
  float NonInteractedDuration() const { return Duration() - InteractionDuration(); }

 private:
  static float Between(float start, float end) { return start < 0 || end < 0 ? 0 : end - start; }
};

// What the registry knows about one service.
class ServiceWrapper : public engine::Shared {
 public:
  static constexpr int DelayStepForTimeoutTaskMs = 100;

  ServiceWrapper(const engine::TypeInfo& type, engine::Ptr<IService> instance)
      : _type(type), _instance(std::move(instance)) {}

  const engine::TypeInfo& Type() const { return _type; }
  std::string_view Name() const;
  const engine::Ptr<IService>& Instance() const { return _instance; }
  const ServiceInitStats& Stats() const { return _stats; }
  ServiceStatus Status() const { return _stats.status; }
  bool IsUserInteractive() const { return Interactive() != nullptr; }
  bool IsWaitingForPlayer() const noexcept { return _isUserInteractionNow; }

  // Ends with the outcome of the attempt under way, or of the next one when none has begun.
  engine::Task<ServiceInitializationResponse> GetInitTaskCompletionSource();
  // Runs one attempt, or joins the one that has begun since the last reset. Less than 0 seconds is no limit; time
  // without focus and time in which the service waits for the player don't count.
  engine::Task<ServiceInitializationResponse> InitializeService(int timeoutSeconds);
  // It won't be tried in this start-up: those who wait hear of a failure.
  void GiveUp();
  void ResetService();

 private:
  using InitSource = engine::TaskCompletionSource<ServiceInitializationResponse>;

  IUserInteractiveService* Interactive() const { return dynamic_cast<IUserInteractiveService*>(_instance.Get()); }
  engine::Task<ServiceInitializationResponse> Attempt(int timeoutSeconds, InitSource source);
  bool IsUnderWay(const InitSource& source) const { return _init && _init->GetTask() == source.GetTask(); }
  engine::Task<> TimeoutTask(int millisecondsTimeout, engine::TaskBase until);
  void BeginInteraction();
  void EndInteraction();

  const engine::TypeInfo& _type;
  engine::Ptr<IService> _instance;
  ServiceInitStats _stats;
  std::optional<InitSource> _init;
  bool _isUserInteractionNow = false;
};

}  // namespace vantor
