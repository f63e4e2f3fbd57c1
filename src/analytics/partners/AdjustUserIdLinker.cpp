/*
 * Gathers the ids of the player from the identity services once they are known, stores those that
 * the next launch needs, and hands them all to the provider. The provider can read the stored
 * copies at its own start, before this service has run.
 */
#include "analytics/partners/AdjustUserIdLinker.h"

#include "analytics/partners/AdjustProvider.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/ZelLogin.h"
#include "core/services/GetService.h"
#include "core/values/StringExtensions.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"
#include "session/identity/AnalyticsUserIdService.h"

namespace vantor {

void AdjustUserIdLinker::Describe(engine::TypeBuilder& type) {
  type.Class<AdjustUserIdLinker>("Zelkor.Analytics.AdjustUserIdLinker")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

// Each service that AsyncInit looks up is named here; one that is added there belongs here too.
std::vector<const engine::TypeInfo*> AdjustUserIdLinker::GetDependencyClasses() const {
  return ServiceTypes<AdjustProvider, AnalyticsUserIdService, DataCacheLocal, DeviceIdService, ZelLogin>();
}

engine::Task<ServiceInitializationResponse> AdjustUserIdLinker::AsyncInit() {
  const std::string userId = GetService<AnalyticsUserIdService>()->UserId();
  const std::string deviceId = GetService<DeviceIdService>()->DeviceIdentifier();
  const std::string authId = GetService<ZelLogin>()->GetAuthID();
  const std::string nativeLoginId = GetService<ZelLogin>()->GetSocialIdThirdParty("GooglePlay");

  std::vector<std::string> issues;
  // An empty id becomes an issue and isn't written, so the copy from an earlier launch stays. A
  // null key means that the id is only checked.
  const auto keep = [&](const std::string& id, const char* key, const char* issue) {
    if (id.empty()) {
      issues.emplace_back(issue);
    } else if (key != nullptr) {
      GetService<DataCacheLocal>()->SetStringInFile(key, id);
    }
  };
  keep(userId, AdjustStaticKeys::ANALYTICS_USER_ID_KEY, "User Id not found.");
  keep(deviceId, nullptr, "Zelkor device Id not found.");
  keep(authId, AdjustStaticKeys::ZELLOGIN_AUTH_ID_KEY, "ZelLogin Auth Id not found.");
  keep(nativeLoginId, AdjustStaticKeys::NATIVE_LOGIN_ID_KEY, "Third party Login Id not found.");
  co_await GetService<AdjustProvider>()->SetupUserId(userId, deviceId, authId, nativeLoginId);
  // Absent ids don't fail the start. Without user and login id the details are "User Id not
  // found.,ZelLogin Auth Id not found."
  co_return {ServiceStatus::SUCCESS, Joined(issues, ",")};
}

}  // namespace vantor
