#pragma once

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class GameConfigService;
class PlayerInventoryService;

// The first start on each day of the device's calendar gives some resources the quantities that the configuration
// tells.
class ScheduledResetService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* dayKey = "LastScheduledResetDay";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  // Whether the next start will be the first of its day.
  bool IsNewDay() const;
  void PerformScheduledReset();

 private:
  engine::Ref<GameConfigService> _gameConfig;
  engine::Ref<PlayerInventoryService> _inventory;
};

}  // namespace vantor
