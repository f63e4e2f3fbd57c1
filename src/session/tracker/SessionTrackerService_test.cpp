/*
 * Runs the session tracker with a stepped clock and a test folder for its data, so that counts,
 * times and events can be checked exactly. GameRun stands for one process: its constructor opens
 * the store, where a test can plant old data, and Start brings up the services and drops the
 * events of the start. BeAway moves the clock while the focus is lost. A second GameRun on the
 * same folder shows what was kept.
 */
#include "session/tracker/SessionTrackerService.h"

#include <gtest/gtest.h>

#include <functional>

#include "core/services/ServicesManagerEvents.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/storage/KilledProcess.h"
#include "framework/time/SessionEvents.h"
#include "session/tracker/CrashDetectorService.h"
#include "session/tracker/Testing.h"

namespace vantor {
namespace {

using engine::Ref;
using Names = std::vector<std::string>;
using namespace std::chrono_literals;

// Gives a dash for a key that isn't there.
std::string ParameterOf(const AnalyticsObject& item, std::string_view key) {
  for (const auto& parameter : item.Parameters()) {
    if (parameter.key == key) return parameter.value;
  }
  return "-";
}

// One run of the game, with the services that keep the session.
struct GameRun {
  GameRun(const std::filesystem::path& folder, engine::UtcTime start)
      : clock(new engine::SteppedClock(start, 2h)), test(0, std::unique_ptr<engine::Clock>(clock)) {
    // Before the store is served, which is to read from this folder.
    engine::Application::Current().SetDataFolder(folder);
    store = Serve<DataCacheLocal>(test);
    centre = Serve<AnalyticsService>(test);
    // The handler holds this, so a run must not be moved or copied.
    centre->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) { events.push_back(event); });
  }
  void Start() {
    tracker = ServeSession(test);
    timer = Serve<GameTimerService>(test);
    detector = Serve<CrashDetectorService>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    TakeEvents();
  }
  Names TakeEvents() {
    Names names;
    for (const auto& event : std::exchange(events, {})) names.push_back(event->Key());
    return names;
  }
  void BeAway(double seconds) {
    test.app.SetFocus(false);
    clock->Advance(seconds);
    test.app.SetFocus(true);
  }

  // Declared before test and so destroyed after it: events sent while the app is taken down still
  // find the list.
  std::vector<engine::Ptr<UserEvent>> events;
  // Owned by test, which gets it as a unique_ptr; it has to be declared first, since test is built
  // from it.
  engine::SteppedClock* clock;
  engine::TestApp test;
  Ref<DataCacheLocal> store;
  Ref<GameTimerService> timer;
  Ref<AnalyticsService> centre;
  Ref<SessionTrackerService> tracker;
  Ref<CrashDetectorService> detector;
};

class SessionTrackerServiceTest : public testing::Test {
 protected:
  // Belongs to the test and not to a run, so that two runs can share the data.
  const engine::TestFolder folder;
  // 23:30 on the clock of the player.
  const engine::UtcTime installation = std::chrono::sys_days(std::chrono::year(2024) / 3 / 5) + 21h + 30min;
};

TEST_F(SessionTrackerServiceTest, PlayTimeAndInstallationOutliveTheRun) {
  std::string firstId;
  {
    // Lives only in this block, so that it has ended before the next run opens the folder.
    GameRun run(folder, installation);
    run.Start();
    firstId = run.tracker->SessionId();
    EXPECT_EQ(run.tracker->SessionNumber(), 1);
    run.clock->Advance(100.5);
    // 500 s are below the timeout, so the session goes on and only the 100.5 s before count.
    run.BeAway(500);
    EXPECT_EQ(run.tracker->GetSessionPlayTime(), 100);
    run.centre->SendEvent("jump");
    const AnalyticsObject& event = *run.events.back();
    EXPECT_EQ(ParameterOf(event, "install_date"), "2024-03-05T21:30:00Z");
    EXPECT_EQ(ParameterOf(event, "total_play_time"), "100");
    EXPECT_EQ(ParameterOf(event, "session_id"), firstId);
    EXPECT_EQ(ParameterOf(*run.centre->UserProperties(), "install_date"), "2024-03-05T21:30:00");
    EXPECT_EQ(run.tracker->GetDaysSinceInstall(), 0);
    // Now it's an hour after the installation, 100.5 + 500 + 2999.5 s; at 00:30 local time a new
    // day has begun.
    run.clock->Advance(3600 - 600.5);
    EXPECT_EQ(run.tracker->GetDaysSinceInstall(), 1);
    EXPECT_EQ(run.tracker->GetMillisecondsTimeSinceInstall(), 3'600'000);
    // Losing the focus stores the play time, 100.5 + 2999.5 = 3100 s, which the next run expects.
    run.test.app.SetFocus(false);
  }
  GameRun run(folder, installation + 3h);
  run.Start();
  EXPECT_EQ(run.tracker->SessionNumber(), 2);
  EXPECT_NE(run.tracker->SessionId(), firstId);
  EXPECT_EQ(run.tracker->GetSessionPlayTime(), 0);
  EXPECT_EQ(run.tracker->GetTotalPlayTime(), 3100);
  EXPECT_EQ(run.tracker->VersionHistory().size(), 1u);
}

TEST_F(SessionTrackerServiceTest, TenMinutesAwayBeginASession) {
  GameRun run(folder, installation);
  run.Start();
  const std::string first = run.tracker->SessionId();
  run.clock->Advance(50);
  // One second short of the timeout.
  run.BeAway(599);
  EXPECT_EQ(run.tracker->SessionId(), first);
  EXPECT_EQ(run.TakeEvents(), (Names{"lose_focus", "gain_focus"}));
  run.BeAway(600);
  EXPECT_NE(run.tracker->SessionId(), first);
  EXPECT_EQ(run.tracker->SessionNumber(), 2);
  ASSERT_EQ(run.events.size(), 3u);
  EXPECT_EQ(ParameterOf(*run.events[1], "session_start_reason"), "background_timeout");
  EXPECT_EQ(run.TakeEvents(), (Names{"lose_focus", "session_start", "gain_focus"}));
  run.clock->Advance(7);
  EXPECT_EQ(run.tracker->GetSessionPlayTime(), 7);
  // 50 s of the first session and 7 s of the second; the 1199 s away don't count.
  EXPECT_EQ(run.tracker->GetTotalPlayTime(), 57);
}

TEST_F(SessionTrackerServiceTest, AResetOfServicesLosesNoPlayTime) {
  GameRun run(folder, installation);
  run.Start();
  run.clock->Advance(50);
  // Longer than the timeout, so session 2 begins here; the second AsyncInit begins session 3 and
  // the forced reset session 4.
  run.BeAway(700);
  run.clock->Advance(20);
  EXPECT_EQ(run.tracker->GetTotalPlayTime(), 70);
  run.timer->ResetService();
  run.tracker->ResetService();
  run.test.Await(run.timer->AsyncInit());
  run.test.Await(run.tracker->AsyncInit());
  run.clock->Advance(5);
  EXPECT_EQ(run.tracker->GetTotalPlayTime(), 75);
  // The timer runs on over its reset: 75 s less the 70 s of the earlier sessions.
  EXPECT_EQ(run.tracker->GetSessionPlayTime(), 5);
  ServicesManagerEvents::InvokeOnServicesReset();
  EXPECT_EQ(run.tracker->SessionNumber(), 4);
  EXPECT_EQ(run.tracker->GetTotalPlayTime(), 75);
}

TEST_F(SessionTrackerServiceTest, HearsOfTheFocusAgainAfterAReset) {
  GameRun run(folder, installation);
  run.Start();
  // The last state heard is OFF, and the return to focus comes while the tracker isn't subscribed.
  // If its reset kept OFF, the next loss would pass for a repetition and only a plus would be
  // heard.
  run.test.app.SetFocus(false);
  run.timer->ResetService();
  run.tracker->ResetService();
  run.test.app.SetFocus(true);
  run.test.Await(run.timer->AsyncInit());
  run.test.Await(run.tracker->AsyncInit());
  std::string heard;
  SessionEvents::OnFocusChanged().Add([&](bool isFocusOn) { heard += isFocusOn ? '+' : '-'; });
  run.BeAway(1);
  EXPECT_EQ(heard, "-+");
}

TEST_F(SessionTrackerServiceTest, OldRecordsAreTakenOver) {
  {
    GameRun run(folder, installation);
    run.store->SetLong("DateUtilitiesInstallDate", 133'000'000'000'000'000);
    run.store->SetInt("SessionNumberDataCache", 41);
    run.store->SetFloat("TotalPlaytimeDataCache", 3600);
    run.Start();
    // The 41 stored sessions and the one that Start begins.
    EXPECT_EQ(run.tracker->SessionNumber(), 42);
    EXPECT_EQ(run.tracker->GetTotalPlayTime(), 3600);
    EXPECT_EQ(ParameterOf(*run.centre->UserProperties(), "install_date"), "2022-06-18T04:26:40");
  }
  // Takes away the static record of the first half, with which the version list would not be taken
  // over.
  std::filesystem::remove_all(folder);
  GameRun run(folder, installation);
  run.store->SetObject("SessionTrackerService.PlayerActivity",
                       std::make_shared<PlayerActivity>(PlayerActivity{
                           .versionsHistory = {{"1.10-beta", 20}, {"1.9.0", 19}, {"1.9.0", 19}, {"1.9", 25}},
                           .installDateTicks = 133'000'000'000'000'000}));
  run.Start();
  // Three different stored versions, as 1.9.0 came twice, and the running one.
  EXPECT_EQ(run.tracker->VersionHistory().size(), 4u);
  // The install version isn't simply the first of the list: 1.9 was stored last.
  EXPECT_EQ(ParameterOf(*run.centre->UserProperties(), "install_version"), "1.9");
}

TEST_F(SessionTrackerServiceTest, DamagedNumbersDontGrowBeyondTheirRange) {
  GameRun run(folder, installation);
  // The count is the largest int already, and 1e300 is beyond a float; the start leaves the first
  // as it is and sets the second to 0.
  run.store->SetStringInFile("SessionTrackerService.PlayerActivity",
                             R"({"value":{"nbSessions":2147483647,"totalPlaytime":1e300}})");
  run.Start();
  EXPECT_EQ(run.tracker->SessionNumber(), 2147483647);
  EXPECT_EQ(run.tracker->GetTotalPlayTime(), 0);
}

TEST_F(SessionTrackerServiceTest, OnlyASessionThatEndsInTheForegroundCrashed) {
  const std::filesystem::path copy = folder / "killed";
  const auto dataOfKilledRun = [&](bool wasAway) {
    std::filesystem::remove_all(copy);
    GameRun run(folder / "data", installation);
    run.Start();
    // Begins a second session, so the id to be reported is not that of the start.
    run.BeAway(1000);
    const std::string id = run.tracker->SessionId();
    run.store->Save();
    if (wasAway) run.test.app.SetFocus(false);
    // Copied while the run still lives, so nothing that an orderly end writes gets into it.
    CopyAsKilled(folder / "data", copy);
    return id;
  };
  for (const bool wasAway : {false, true}) {
    const std::string id = dataOfKilledRun(wasAway);
    GameRun run(copy, installation);
    std::string crashed = "-";
    // Added before Start, since the crash is reported while the services start.
    run.centre->OnEarlyEvent.Add([&](const engine::Ptr<UserEvent>& event) {
      if (event->Key() == "previous_session_crashed") crashed = ParameterOf(*event, "item_id");
    });
    run.Start();
    EXPECT_EQ(crashed, wasAway ? "-" : id);
  }
}

}  // namespace
}  // namespace vantor
