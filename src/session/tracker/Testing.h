/*
 * Serves the session tracker for tests, together with the services under it.
 */
#pragma once

#include "backend/clock/OnlineDateService.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/PingProxyService.h"
#include "core/async/MainThreadExecutor.h"
#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "framework/analytics/AnalyticsService.h"
#include "player/store/DataCache.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

// The session tracker with all that it needs, as in a game without a network.
inline engine::Ref<SessionTrackerService> ServeSession(engine::TestApp& test) {
  // Mounted before the first service is served, so that the content is there for those that read
  // it.
  engine::Content::Current().Mount(engine::Content::ProjectFolder());
  Serve<MainThreadExecutor>(test);
  Serve<DataCacheLocal>(test);
  Serve<DataCache>(test);
  Serve<GameTimerService>(test);
  Serve<AnalyticsService>(test);
  Serve<PingProxyService>(test);
  Serve<OnlineCheckerService>(test);
  Serve<OnlineDateService>(test);
  // Last, as its AsyncInit binds four of the services above: DataCache, GameTimerService,
  // AnalyticsService and OnlineDateService.
  return Serve<SessionTrackerService>(test);
}

}  // namespace vantor
