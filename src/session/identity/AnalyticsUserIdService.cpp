/*
 * Settles one user id at start and hands it to analytics and to link templates. AsyncInit finds
 * the id before it registers anything, so that those who ask later get the final one from _userId.
 */
#include "session/identity/AnalyticsUserIdService.h"

#include "backend/identity/DeviceIdService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/LinkFormatterService.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "player/store/DataCache.h"

namespace vantor {

namespace {
// Used for the user property and for the event parameter, so both carry the id under one name.
constexpr const char* ANALYTICS_ATTRIBUTE_USER_ID = "user_id";
}

void AnalyticsUserIdService::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsUserIdService>("Zelkor.Identifier.AnalyticsUser.AnalyticsUserIdService").Base<IService>();
}

std::vector<const engine::TypeInfo*> AnalyticsUserIdService::GetDependencyClasses() const {
  // AsyncInit gets each of these by GetService; a service newly used there belongs in this list
  // too.
  return ServiceTypes<AnalyticsService, DataCache, DeviceIdService, LinkFormatterService, ZelLogin>();
}

engine::Task<ServiceInitializationResponse> AnalyticsUserIdService::AsyncInit() {
  const auto dataCache = GetService<DataCache>();
  _userId = dataCache->GetStringFromFile(ANALYTICS_USER_ID);
  // The first id that isn't empty wins: the old key, then the login, then the device. It is saved
  // under the present key, so the next start finds it there and a later login doesn't change it.
  if (_userId.empty()) {
    _userId = dataCache->GetStringFromFile(ANALYTICS_USER_ID_OLD_KEY);
    if (_userId.empty()) _userId = GetService<ZelLogin>()->GetAuthID();
    if (_userId.empty()) _userId = GetService<DeviceIdService>()->DeviceIdentifier();
    dataCache->SetStringInFile(ANALYTICS_USER_ID, _userId, true);
  }
  const auto analytics = GetService<AnalyticsService>();
  analytics->SetUserProperty(ANALYTICS_ATTRIBUTE_USER_ID, _userId);
  analytics->AddEventContextSetter("AnalyticsUserIdService", {this, &AnalyticsUserIdService::SetEventContext});
  // Reads _userId when the value is asked for, instead of keeping a copy.
  GetService<LinkFormatterService>()->AddTemplatedValue("USER_ID",
                                                        [self = engine::Ref(this)] { return self->_userId; });
  co_return ServiceInitializationResponse::Success;
}

void AnalyticsUserIdService::SetEventContext(AnalyticsObject& item) {
  AddParameter(item.Parameters(), ANALYTICS_ATTRIBUTE_USER_ID, _userId);
}

}  // namespace vantor
