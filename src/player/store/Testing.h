#pragma once

#include "backend/clients/PlayerSession.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/types/Records.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/IsFirstSessionService.h"
#include "player/store/DataCache.h"
#include "player/store/DataCacheOnlineConfig.h"

namespace vantor {

// The store as in a game that has servers, for a player who is signed in. The content and the types have to be there.
inline engine::Ref<DataCache> ServeOnlineStore(engine::TestApp& test, const engine::ScriptedServer& server) {
  ConnectTo(server);
  engine::FromJsonOver(R"({"_offlineMode": false, "ProdUrl": ")" + server.Address() + "\"}",
                       *DataCacheOnlineConfig::Instance());
  PlayerSession::SetToken("token");
  DataCacheLocal::SetStringStatic("ZelkorAuthID", "player");
  Serve<MainThreadExecutor>(test);
  Serve<DataCacheLocal>(test);
  Serve<AnalyticsService>(test);
  Serve<IsFirstSessionService>(test);
  Serve<PingProxyService>(test);
  Serve<OnlineCheckerService>(test);
  return Serve<DataCache>(test);
}

}  // namespace vantor
