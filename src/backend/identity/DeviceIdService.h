/*
 * Holds the device's identifier between a start and the next reset. AsyncInit fills it when nobody
 * has set it before, and ResetService empties it so that the next start chooses again.
 */
#pragma once

#include <string>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsObject;
class AnalyticsService;

// The name of this device towards the maker's servers, where a new player is known by it.
class DeviceIdService : public engine::Shared,
                        public IService,
                        public IServiceWithDependencies,
                        public IInitSensitiveService {
 public:
  static void Describe(engine::TypeBuilder& type);

  const std::string& DeviceIdentifier() const noexcept { return _deviceIdentifier; }
  // To reach the user property it has to be called before AsyncInit; events and links follow a
  // later change as well.
  void SetDeviceIdentifier(std::string identifier) { _deviceIdentifier = std::move(identifier); }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _deviceIdentifier.clear(); }

 private:
  engine::Task<> ReportAppSetId();
  void SetEventContext(AnalyticsObject& item);

  engine::Ref<AnalyticsService> _analytics;
  std::string _deviceIdentifier;
};

}  // namespace vantor
