#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/types/Enum.h"

// The contract of services: long-lived features that the start-up creates, initialises and registers with
// ServicesManager. A service derives from engine::Shared, or is a component, and implements IService together with
// those of the other interfaces here that fit it.
namespace engine {
class TypeInfo;
}

namespace vantor {

ENGINE_ENUM(ServiceStatus, SUCCESS, FAILURE, IN_PROGRESS, NOT_STARTED, UNKNOWN);

// How an initialisation ended.
struct ServiceInitializationResponse {
  static const ServiceInitializationResponse NotStarted, Success, Failure, Timeout, SuccessTimeout;

  ServiceStatus status = ServiceStatus::NOT_STARTED;
  std::string details;

  std::string GetLogFriendlyDetails() const { return details.empty() ? "(none)" : details; }
};

class IService {
 public:
  // Reports a failure in its response. Services that it needs are bound here, see BindService.
  virtual engine::Task<ServiceInitializationResponse> AsyncInit() = 0;
  // Back to how it was before AsyncInit, which is called again later.
  virtual void ResetService() = 0;

 protected:
  ~IService() = default;
};

class IServiceWithDependencies {
 public:
  // What has to be initialised first.
  virtual std::vector<const engine::TypeInfo*> GetDependencyClasses() const = 0;

 protected:
  ~IServiceWithDependencies() = default;
};

class IServiceTimeoutOverride {
 public:
  // In seconds, in place of the time-out of the settings; negative for none.
  virtual int InitTimeoutDelay() const = 0;

 protected:
  ~IServiceTimeoutOverride() = default;
};

// Its initialisation may wait for the player, and tells when it does.
class IUserInteractiveService {
 public:
  engine::Event<void()> OnUserInteractionStart, OnUserInteractionEnd;
};

// Its start-up is always reported to analytics.
class IInitSensitiveService {};

}  // namespace vantor
