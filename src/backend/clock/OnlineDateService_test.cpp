/*
 * Checks the online clock against a scripted server and a stepped device clock. Program is one run
 * of the app: its constructor prepares the folder, the content and the server, the test may then
 * change the server's date or the settings, and Start brings up the services. Two runs over the
 * same folder act as two starts of the game, the second finding what the first one saved.
 */
#include "backend/clock/OnlineDateService.h"

#include <gtest/gtest.h>

#include "backend/clock/OnlineDateSettings.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using engine::LocalTime;
using engine::UtcTime;
using std::chrono::local_days;
using std::chrono::sys_days;
using std::chrono::year;
using namespace std::chrono_literals;

// One run of the program, on a device whose clock tells noon of the first of January 2026.
struct Program {
  explicit Program(const std::filesystem::path& folder, bool isConnected = true)
      : test(0.02, std::make_unique<engine::SteppedClock>(sys_days(year(2026) / 1 / 1) + 12h)) {
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    server = std::make_unique<engine::ScriptedServer>();
    ConnectTo(*server);
    if (!isConnected) server->Stop();
  }
  // Serves what the clock depends on before the clock itself, and keeps the clock's status because
  // one test expects the start to fail.
  void Start() {
    Serve<MainThreadExecutor>(test);
    store = Serve<DataCacheLocal>(test);
    Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    checker = Serve<OnlineCheckerService>(test);
    clock = Serve<OnlineDateService>(test);
    status = ServicesManager::Instance().GetServiceStatus<OnlineDateService>();
  }

  // Declared first and so destroyed last: the server and the references to services are gone
  // before the app is.
  engine::TestApp test;
  std::unique_ptr<engine::ScriptedServer> server;
  engine::Ref<DataCacheLocal> store;
  engine::Ref<OnlineCheckerService> checker;
  engine::Ref<OnlineDateService> clock;
  ServiceStatus status;
};

struct OnlineDateServiceTest : testing::Test {
  // Outlives the Programs inside a test, which is how a stored offset gets from one run to the
  // next.
  const engine::TestFolder folder;
};

TEST_F(OnlineDateServiceTest, TheServersTimeLastsWithoutANetwork) {
  const UtcTime synced = sys_days(year(2026) / 1 / 4) + 13h + 20min + 24s;
  {
    Program run(folder);
    run.server->SetDate("Sun, 04 Jan 2026 13:20:24 GMT");
    run.Start();
    EXPECT_EQ(run.clock->OnlineDateSource(), ONLINE_DATE_SOURCE::SYNCED);
    EXPECT_LT(run.clock->UtcNow() - synced, 1s);
    EXPECT_LT(run.clock->Now() - LocalTime(synced.time_since_epoch()), 1s);
    run.test.Seconds(100);
    EXPECT_GE(run.clock->UtcNow() - synced, 100s);
    run.store->Save();
  }
  // The device's clock begins at noon on 1 January again. Local time is that clock plus the stored
  // offset, so it is back near 13:20:24, while UTC goes on from the last stored date, 100 seconds
  // later.
  Program run(folder, false);
  run.Start();
  EXPECT_EQ(run.status, ServiceStatus::SUCCESS);
  EXPECT_EQ(run.clock->OnlineDateSource(), ONLINE_DATE_SOURCE::EMULATED);
  EXPECT_LT(run.clock->Now() - LocalTime(synced.time_since_epoch()), 5s);
  EXPECT_GE(run.clock->UtcNow() - synced, 100s);
  EXPECT_LT(run.clock->UtcNow() - synced, 105s);
}

TEST_F(OnlineDateServiceTest, TakesTheDevicesClockUntilTheServerAnswers) {
  Program run(folder, false);
  run.Start();
  EXPECT_EQ(run.status, ServiceStatus::SUCCESS);
  EXPECT_EQ(run.clock->OnlineDateSource(), ONLINE_DATE_SOURCE::LOCAL_FALLBACK);
  EXPECT_EQ(run.clock->UtcNow(), run.test.app.Clock().UtcNow());
  // The default of -1 tells a stored zero from a key that was never written.
  EXPECT_EQ(run.store->GetLong("OnlineDateService.DiffTimeSpan", -1), 0);

  run.server->Start();
  // The first text doesn't fit the format at all, the second lacks the year and the time. Neither
  // may turn the source to SYNCED.
  for (const char* damaged : {"yesterday", "Sun, 04 Jan"}) {
    run.server->SetDate(damaged);
    // The checker has to notice the network first, since an update sends no ping while IsOnline is
    // false. If the change of status has already started an update, the call below joins it.
    run.test.Await(run.checker->AsyncOnlineCheck());
    run.test.Await(run.clock->UpdateRealTime());
    EXPECT_FALSE(run.clock->HasOnlineTime());
  }
  run.server->SetDate("Sun, 04 Jan 2026 13:20:24 GMT");
  run.test.Await(run.clock->UpdateRealTime());
  EXPECT_TRUE(run.clock->HasOnlineTime());

  // After a synced answer OnFocusChanged returns early, so the number of requests must stay the
  // same.
  const size_t requests = run.server->Requests().size();
  run.test.app.SetFocus(false);
  run.test.app.SetFocus(true);
  run.test.Seconds(1);
  EXPECT_EQ(run.server->Requests().size(), requests);
}

TEST_F(OnlineDateServiceTest, WithoutServersTheDevicesClockHoldsAtEachStartAndReturn) {
  // The second run starts with the device a day behind the date the first one stored. UTC has to
  // follow the device back rather than go on from the stored date.
  for (const auto later : {24h, 0h}) {
    Program run(folder);
    PingProxyConfig::Instance()->uriToPing.clear();
    auto& device = static_cast<engine::SteppedClock&>(run.test.app.Clock());
    device.Advance(std::chrono::seconds(later).count());
    run.Start();
    EXPECT_EQ(run.clock->UtcNow(), device.UtcNow());
    run.test.app.SetFocus(false);
    // The zone changes while the focus is away. Its return calls UpdateRealTime, which takes the
    // device's clock anew, as the source is never SYNCED without a server.
    device.SetUtcOffset(2h);
    run.test.app.SetFocus(true);
    run.test.Frames();
    EXPECT_EQ(run.clock->Now(), device.LocalNow());
    EXPECT_EQ(run.clock->UtcNow(), device.UtcNow());
    run.store->Save();
  }
}

// The router of a hotel answers every request itself.
TEST_F(OnlineDateServiceTest, AServerWhoseClockWasNeverSetIsntBelieved) {
  Program run(folder);
  // Well formed but earlier than kOldestDate, so UpdateOnlineTime drops it and no offset is stored
  // before the fallback.
  run.server->SetDate("Thu, 01 Jan 1970 00:10:00 GMT");
  run.Start();
  EXPECT_EQ(run.clock->OnlineDateSource(), ONLINE_DATE_SOURCE::LOCAL_FALLBACK);
  EXPECT_EQ(run.clock->UtcNow(), run.test.app.Clock().UtcNow());
}

TEST_F(OnlineDateServiceTest, DamagedTimesAreNone) {
  {
    Program run(folder, false);
    run.Start();
    // Both values lie beyond kMostStored. The next run must treat them as missing and take the
    // device's clock, instead of adding them to a date.
    run.store->SetLong("OnlineDateService.DiffTimeSpan", std::numeric_limits<int64_t>::max());
    run.store->SetLong("OnlineDataService.LastDateUtc", std::numeric_limits<int64_t>::max());
    run.store->Save();
  }
  Program run(folder, false);
  run.Start();
  EXPECT_EQ(run.clock->UtcNow(), run.test.app.Clock().UtcNow());
}

TEST_F(OnlineDateServiceTest, TheFirstStartCanInsistOnTheServer) {
  Program run(folder, false);
  // Set after the constructor has mounted the content and before Start, where AsyncInit reads it.
  // With no server and no stored offset nothing sets an offset, and the start fails.
  OnlineDateSettings::Instance()->_forceOnlineSyncOnFirstSession = true;
  run.Start();
  EXPECT_EQ(run.status, ServiceStatus::FAILURE);
}

TEST_F(OnlineDateServiceTest, TellsEachNewDayOnce) {
  Program run(folder);
  // Midnight is 90 seconds away: 80 seconds bring no event, 180 seconds bring one of each kind.
  run.server->SetDate("Sun, 04 Jan 2026 23:58:30 GMT");
  run.Start();
  std::string days;
  run.clock->OnUtcDateChanged.Add([&] { days += "u" + std::to_string(run.clock->GetSecondsLeftTodayUtc() / 3600); });
  run.clock->OnLocalDateChanged.Add([&] { days += "l"; });
  run.test.Seconds(80);
  EXPECT_EQ(days, "");
  run.test.Seconds(100);
  // The 23 is the whole hours left when the UTC event came, which shows that the clock had already
  // passed midnight by then.
  EXPECT_EQ(days, "u23l");
  run.clock->ResetService();
  // A loop still running would meet the new day within kLongestWait, 60 seconds. That the text
  // stays the same for 100 shows that the reset ended both.
  run.clock->CheatTimeOffset = 24h;
  run.test.Seconds(100);
  EXPECT_EQ(days, "u23l");
}

}  // namespace
}  // namespace vantor
