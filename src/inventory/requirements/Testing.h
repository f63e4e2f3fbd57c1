/*
 * Sets up a whole game for tests of requirements, with a clock that moves only when told to. The
 * constructor serves the document and the services, Begin announces that they are ready, and after
 * that Pass moves time on while IsValid asks for answers.
 */
#pragma once

#include "backend/clock/OnlineDateService.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/PingProxyService.h"
#include "configuration/remote/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/time/GameTimerService.h"
#include "inventory/requirements/GamePlayCountersService.h"
#include "inventory/requirements/RequirementsService.h"
#include "player/store/DataCache.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

// A device in a time zone that has summer time from one moment on.
class ZoneClock : public engine::SteppedClock {
 public:
  // Without a third argument summer time lies at the end of representable time, so the offset
  // stays that of the zone.
  ZoneClock(engine::UtcTime start, std::chrono::hours zone, engine::UtcTime summerTime = engine::UtcTime::max())
      : SteppedClock(start), _zone(zone), _summerTime(summerTime) {}
  // The moment of change already counts as summer: with a zone of 1 hour the offset is 3600
  // seconds one second before it and 7200 seconds at it.
  std::chrono::seconds UtcOffset(engine::UtcTime at) const override {
    return _zone + std::chrono::hours(at >= _summerTime ? 1 : 0);
  }

 private:
  std::chrono::hours _zone;
  engine::UtcTime _summerTime;
};

// One run of the game without a network, with all that requirements are about.
struct RequirementsGame {
  // The clock has to be bound before the device is moved into test, as the pointer is empty
  // afterwards. Members are initialized in the order of their declaration, so clock must stay
  // declared above test.
  RequirementsGame(const std::filesystem::path& folder, std::unique_ptr<engine::SteppedClock> device,
                   std::string document)
      : clock(*device), test(0.1, std::move(device)) {
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ServeDocument(test, std::move(document));
    Serve<MainThreadExecutor>(test);
    Serve<GameTimerService>(test);
    local = Serve<DataCacheLocal>(test);
    store = Serve<DataCache>(test);
    analytics = Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    Serve<OnlineCheckerService>(test);
    dates = Serve<OnlineDateService>(test);
    Serve<SessionTrackerService>(test);
    counters = Serve<GamePlayCountersService>(test);
    requirements = Serve<RequirementsService>(test);
  }
  // All services have started.
  void Begin() {
    // The status is set before the event, so listeners that look at it find INITIALIZED.
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
    ServicesManagerEvents::InvokeOnServicesInitialized();
  }
  void Pass(std::chrono::seconds time) {
    clock.Advance(static_cast<double>(time.count()));
    test.Frames(2);  // at the very moment of a change some answers take another frame
  }
  bool IsValid(std::string_view id) const { return requirements->GetValidity(id).IsValid; }

  engine::SteppedClock& clock;
  // Declared above the service references, so these are released before the app is destroyed.
  engine::TestApp test;
  engine::Ref<DataCacheLocal> local;
  engine::Ref<DataCache> store;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<OnlineDateService> dates;
  engine::Ref<GamePlayCountersService> counters;
  engine::Ref<RequirementsService> requirements;
};

}  // namespace vantor
