#pragma once

#include "backend/identity/ApplicationIdService.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/SharedDataService.h"
#include "backend/identity/Testing.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/LinkFormatterService.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/types/Records.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/IsFirstSessionService.h"
#include "player/store/DataCache.h"
#include "player/store/DataCacheOnlineConfig.h"

namespace vantor {

// The store as in a game that has servers, for a player who is signed in: at the first start "player" with the token
// "token". The content and the types have to be there.
inline engine::Ref<DataCache> ServeOnlineStore(engine::TestApp& test, const engine::ScriptedServer& server) {
  ConnectLoginTo(server);
  engine::FromJsonOver(R"({"_offlineMode": false, "ProdUrl": ")" + server.Address() + "\"}",
                       *DataCacheOnlineConfig::Instance());
  if (DataCacheLocal::GetStringFromFileStatic(ZelLogin::AUTH_USER).empty()) {
    DataCacheLocal::SetStringInFileStatic(ZelLogin::AUTH_USER,
                                          R"({"value": {"authToken": "token", "authId": "player"}})");
    DataCacheLocal::SetStringStatic(ZelLogin::AUTH_TOKEN, "token");
  }
  Serve<MainThreadExecutor>(test);
  Serve<DataCacheLocal>(test);
  Serve<AnalyticsService>(test);
  Serve<IsFirstSessionService>(test);
  Serve<PingProxyService>(test);
  Serve<OnlineCheckerService>(test);
  Serve<LinkFormatterService>(test);
  Serve<ApplicationIdService>(test);
  Serve<SharedDataService>(test);
  Serve<DeviceIdService>(test);
  Serve<ZelLogin>(test);
  return Serve<DataCache>(test);
}

}  // namespace vantor
