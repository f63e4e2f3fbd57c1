#pragma once

#include "backend/identity/ApplicationIdService.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/SharedDataService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/LinkFormatterService.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "session/tracker/Testing.h"

namespace vantor {

// All that knows who plays, as in a game without servers.
inline engine::Ref<AnalyticsUserIdService> ServeIdentity(engine::TestApp& test) {
  ServeSession(test);
  Serve<LinkFormatterService>(test);
  Serve<ApplicationIdService>(test);
  Serve<SharedDataService>(test);
  Serve<DeviceIdService>(test);
  Serve<ZelLogin>(test);
  return Serve<AnalyticsUserIdService>(test);
}

}  // namespace vantor
