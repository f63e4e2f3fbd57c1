#pragma once

#include <string>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AnalyticsObject;

// The one id under which everything that is recorded of the player is filed. It is chosen once and follows him with his
// data, also when he signs in as somebody else later.
class AnalyticsUserIdService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char *ANALYTICS_USER_ID = "AnalyticsUserId", *ANALYTICS_USER_ID_OLD_KEY = "ZelkorUserId";
  static void Describe(engine::TypeBuilder& type);

  const std::string& UserId() const noexcept { return _userId; }
  void SetUserId(std::string userId) { _userId = std::move(userId); }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

 private:
  void SetEventContext(AnalyticsObject& item);
  std::string _userId;
};

}  // namespace vantor
