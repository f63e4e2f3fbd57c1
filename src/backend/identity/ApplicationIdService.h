#pragma once

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsObject;

// Tells analytics which application it hears of. Others read ApplicationIdStatic.
class ApplicationIdService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

 private:
  void SetEventContext(AnalyticsObject& item);
};

}  // namespace vantor
