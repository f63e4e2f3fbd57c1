#pragma once

#include "core/services/ServicesManager.h"

namespace vantor {

// Players of the first versions begin anew, once: stage, levels and gear go, and what they have in currencies stays.
class ProgressionResetService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

 private:
  static void ResetProgress();
};

}  // namespace vantor
