/*
 * Asks the Firebase SDK once whether it can be used and keeps the answer in tcs for whoever waits.
 * AsyncInit holds the start for at most a second, while WaitToBeReady waits for the real answer
 * however long it takes.
 */
#include "analytics/partners/FirebaseInitializerService.h"

#include "analytics/partners/FirebaseSdk.h"
#include "analytics/partners/PartnerSdk.h"
#include "core/log/ZelLog.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Task;

void FirebaseInitializerService::Describe(engine::TypeBuilder& type) {
  type.Class<FirebaseInitializerService>("Zelkor.FirebaseInitializerService").Base<IService>();
}

Task<ServiceInitializationResponse> FirebaseInitializerService::AsyncInit() {
  // A later start finds tcs set and shares the first check's result, as ResetService leaves it in
  // place.
  if (!tcs) {
    tcs.emplace();
    CheckDependencies();
  }
  const auto status = StatusTask();
  if (!status.IsCompleted()) co_await engine::WhenAny(status, engine::Delay(1));
  if (status.IsCompleted()) co_return status.Result();
  // This lets the start go on but doesn't settle tcs, so the answer can still turn out to be a
  // failure.
  co_return {ServiceStatus::SUCCESS, "Release from init after 1s"};
}

void FirebaseInitializerService::CheckDependencies() {
  // Holds its own copy of the completion source and doesn't touch the service, since the SDK may
  // answer late and on any thread.
  const auto answer = [done = *tcs](const std::string& status) {
    const bool isAvailable = status == IFirebaseSdk::kAvailable;
    const auto& response =
        isAvailable ? ServiceInitializationResponse::Success : ServiceInitializationResponse::Failure;
    // A repeated answer changes nothing and isn't logged.
    if (done.TrySetResult(response) && !isAvailable) {
      ZelLog::Error("Could not resolve all Firebase dependencies: " + status);
    }
  };
  const auto& sdk = PartnerSdk<IFirebaseSdk>::Current();
  sdk ? sdk->CheckAndFixDependencies(answer) : answer("There is no SDK");
}

Task<bool> FirebaseInitializerService::WaitToBeReady() const {
  const ServiceInitializationResponse response = co_await StatusTask();
  if (response.status == ServiceStatus::SUCCESS) co_return true;
  ZelLog::Error("Failed to initialize Firebase because the status is '" +
                std::string(engine::EnumText(response.status)) + "'");
  co_return false;
}

}  // namespace vantor
