#include <gtest/gtest.h>

#include "configuration/remote/Testing.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/system/Application.h"
#include "framework/analytics/AnalyticsObject.h"
#include "session/reports/ArcadeGameEventsService.h"
#include "session/reports/LaunchHeartbeatTrackerService.h"
#include "session/reports/NavigationEventsService.h"
#include "session/tracker/Testing.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

struct ReportsTest : testing::Test {
  ReportsTest() {
    tracker = ServeSession(test);
    const auto analytics = Serve<AnalyticsService>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    analytics->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) { events.push_back(event); });
  }
  // The events since the last call, each with these parameters: "close_menu map 12".
  Texts Take(const Texts& parameters) {
    Texts texts;
    for (const auto& event : std::exchange(events, {})) {
      std::string text = event->Key();
      for (const std::string& key : parameters) {
        for (const auto& parameter : event->Parameters()) {
          if (parameter.key == key) text += " " + parameter.value;
        }
      }
      texts.push_back(text);
    }
    return texts;
  }
  void Play(double seconds) { static_cast<engine::SteppedClock&>(test.app.Clock()).Advance(seconds); }

  engine::TestApp test{1};
  engine::Ref<SessionTrackerService> tracker;
  std::vector<engine::Ptr<UserEvent>> events;
};

TEST_F(ReportsTest, GamesTellTheBestLevelOfTheirMode) {
  const Texts told = {"mode", "level", "last_cleared", "status", "score", "time", "skin_name"};
  const auto arcade = Serve<ArcadeGameEventsService>(test);
  const auto play = [&](int level, bool wins) {
    arcade->StartGame("Steep Hills", level);
    Play(30);
    wins ? arcade->EndGameSuccess(12.5f, {{"score", 99}}) : arcade->EndGameFailed("rock", 40);
    return Take(told);
  };
  EXPECT_EQ(play(3, false), (Texts{"start_game Steep Hills 3 -1 NONE", "end_game Steep Hills 3 -1 FAIL -1 30"}));
  EXPECT_EQ(play(3, true), (Texts{"start_game Steep Hills 3 -1 NONE", "end_game Steep Hills 3 -1 COMPLETE 12.5 30"}));
  EXPECT_EQ(play(2, true), (Texts{"start_game Steep Hills 2 3 NONE", "end_game Steep Hills 2 3 COMPLETE 12.5 30"}));
  EXPECT_EQ(Serve<DataCacheLocal>(test)->GetStringFromFile("ArcadeGameEventsService.LastAvailableLevelByMode"),
            R"({"value":{"modes":[{"name":"Steep Hills","lastCleared":3}]}})");
}

TEST_F(ReportsTest, MenusAndPopupsTellTheirTime) {
  const Texts told = {"menu", "item_id", "popup", "time"};
  const auto navigation = Serve<NavigationEventsService>(test);
  navigation->OpenMenu("Map");
  Play(10);
  navigation->OpenMenu("Shop");
  navigation->ShowPopup("Rating", "Shop");
  Play(12);
  navigation->ClosePopup("Rating", "Shop");
  navigation->ClosePopup("Rating", "Shop");
  EXPECT_EQ(Take(told), (Texts{"open_menu Map", "close_menu Map Map 10", "open_menu Shop", "show_popup Shop Rating",
                               "close_popup Shop Rating 12", "close_popup Shop Rating -1"}));
}

TEST_F(ReportsTest, BeatsComeInTheForegroundUntilThePlayerIsNoLongerNew) {
  ServeDocument(test, R"({"launch_heartbeat": {"configs": [
    {"secondsBetweenHeartbeats": 100, "maximumTrackedPlaytime": 0.2},
    {"secondsBetweenHeartbeats": 0, "maximumTrackedPlaytime": 0.05},
    {"secondsBetweenHeartbeats": 10, "maximumTrackedPlaytime": 0.1}]}})");
  const auto heartbeat = Serve<LaunchHeartbeatTrackerService>(test);
  heartbeat->AddHeartbeatContextSetter("Place", [](AnalyticsContext& context) { context.Add({{"place", "hills"}}); });
  const auto beats = [this] { return std::ranges::count(Take({"place"}), "launch_heart_beat hills"); };
  ServicesManagerEvents::InvokeOnServicesInitialized();
  EXPECT_EQ(beats(), 1);
  test.Seconds(35);
  EXPECT_EQ(beats(), 3);
  test.app.SetFocus(false);
  test.Seconds(100);
  test.app.SetFocus(true);
  test.Seconds(9);
  EXPECT_EQ(beats(), 0);
  test.Seconds(3);
  EXPECT_EQ(beats(), 1);
  Play(360 - tracker->GetTotalPlayTime());  // the next band begins here
  test.Seconds(5);
  EXPECT_EQ(beats(), 1);
  test.Seconds(90);
  EXPECT_EQ(beats(), 0);
  test.Seconds(2000);
  EXPECT_EQ(beats(), 3);
  EXPECT_FALSE(test.Logged("", engine::LogKind::Error));
}

}  // namespace
}  // namespace vantor
