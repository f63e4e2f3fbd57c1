#pragma once

#include <optional>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Has the SDK for mobile analytics look for what it needs, once. The start of the game waits a second for it at most.
class FirebaseInitializerService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  // None before the first start.
  engine::Task<ServiceInitializationResponse> StatusTask() const {
    return tcs ? tcs->GetTask() : engine::Task<ServiceInitializationResponse>();
  }
  // Whether the SDK can be used, when that is known. The log hears it each time when it can't.
  engine::Task<bool> WaitToBeReady() const;

 private:
  void CheckDependencies();
  std::optional<engine::TaskCompletionSource<ServiceInitializationResponse>> tcs;
};

}  // namespace vantor
