/*
 * Plays whole starts of the game against a scripted platform and a clock that the tests move.
 * NotifiedGame serves the real services, turns their analytics events into one text, and stands
 * for a player who leaves and returns by changing the app's focus. The tests compare that text
 * with what the platform was sent or has shown. The platform and the folder belong to the fixture,
 * so a second NotifiedGame in one test acts as the next start on the same device.
 */
#include "meta/notifications/LocalNotificationsService.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "inventory/requirements/Testing.h"
#include "meta/notifications/AnalyticsNotificationService.h"
#include "meta/notifications/LocalNotificationBridgeService.h"
#include "meta/notifications/LocalNotificationsDebug.h"
#include "meta/notifications/LocalNotificationsSettings.h"
#include "meta/notifications/Testing.h"

namespace vantor {
namespace {

using std::chrono::days;
using std::chrono::hours;
using std::chrono::minutes;

// Gives UTC: March(24, 18) is 19:00 for the player, whose clock is one hour ahead until the 29th.
constexpr engine::UtcTime March(int day, int hour = 0) {
  return std::chrono::sys_days(std::chrono::year(2026) / 3 / day) + hours(hour);
}

// One start of the game in a country whose summer time begins on Sunday, 29 March 2026.
struct NotifiedGame : RequirementsGame {
  // The clock changes its offset on the 29th at 01:00 UTC, so local times after that are one hour
  // later than the plain sum of hours.
  explicit NotifiedGame(const std::filesystem::path& folder, const engine::Ptr<ScriptedNotifications>& platform,
                        std::string document = "{}")
      : RequirementsGame(folder, std::make_unique<ZoneClock>(March(24, 18), hours(1), March(29, 1)),
                         std::move(document)) {
    // Set before the services are served, so that they work with the scripted platform from their
    // first call.
    IPlatformNotifications::Use(platform);
    // Listening starts before Begin, or the consent events of the start would be missed.
    analytics->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) {
      if (!event->Key().starts_with("notification")) return;
      events += event->Key();
      // The order of this list fixes the order of the values in the text, whatever order the event
      // has them in. A parameter that the event lacks leaves no gap.
      for (const char* key : {"status", "status_detail", "location", "notif", "notification_id", "analytics_label",
                              "sent_date", "sender_id", "firebase_campaign_name", "is_local_notification"}) {
        for (const auto& parameter : event->Parameters()) {
          if (parameter.key == key) events += " " + parameter.value;
        }
      }
      events += "; ";
    });
    // Served in the order of their dependencies: the bridge needs the notifications, and these
    // need their analytics.
    notificationAnalytics = Serve<AnalyticsNotificationService>(test);
    notifications = Serve<LocalNotificationsService>(test);
    bridge = Serve<LocalNotificationBridgeService>(test);
    Begin();
    // Gives the tasks begun at the start some frames to finish.
    test.Frames(3);
  }
  void Leave() { test.app.SetFocus(false); }
  void Return() {
    test.app.SetFocus(true);
    test.Frames(3);
  }
  // Empties the text as well, so the next comparison sees just what came after.
  std::string TakeEvents() { return std::exchange(events, {}); }

  std::string events;
  engine::Ref<AnalyticsNotificationService> notificationAnalytics;
  engine::Ref<LocalNotificationsService> notifications;
  engine::Ref<LocalNotificationBridgeService> bridge;
};

struct LocalNotificationsTest : testing::Test {
  const engine::TestFolder folder;
  const engine::Ptr<ScriptedNotifications> platform = engine::New<ScriptedNotifications>();
};

// Covers a short absence, a return just in time and a long absence across the change to summer
// time.
TEST_F(LocalNotificationsTest, CallThePlayerBackAtTheirTimesAfterHeHasLeft) {
  NotifiedGame game(folder, platform);  // Tuesday, 19:00
  game.Pass(hours(1));
  game.Leave();
  game.Pass(hours(13));
  game.Return();
  // He left at 20:00, so the eight hours of midDay end at 04:00; he is back at 09:00, before the
  // 23 hours of oneDay are over.
  EXPECT_EQ(platform->TakeShown(), "25th 04:00 midDay; ");

  game.Leave();
  // One minute short of midDay, which the return has to cancel.
  game.Pass(hours(7) + minutes(59));
  game.Return();
  game.Pass(hours(24));
  EXPECT_EQ(platform->TakeShown(), "") << "he was back before, and then played";

  // It was the 26th, 16:59, so this leads to the 27th, 20:00.
  game.Pass(hours(27) + minutes(1));  // Friday, 20:00
  game.Leave();
  game.Pass(days(10));
  game.Return();
  // From the 27th, 20:00, 23 hours lead to the 28th, 19:00. The 35 hours would end on the 29th at
  // 07:00, but the clocks have gone forward by then and show 08:00. The last falls on 3 April.
  EXPECT_EQ(platform->TakeShown(),
            "28th 04:00 midDay; 28th 19:00 oneDay; 29th 08:00 oneAndHalfDay; 29th 21:00 twoDay; 30th 21:00 threeDay; "
            "3th 21:00 oneWeek; ");
  EXPECT_TRUE(platform->sent.empty());
}

// Each case starts the game twice, to see what is asked, what analytics hears and whether anything
// is shown.
TEST_F(LocalNotificationsTest, ComeOnlyToThoseWhoWantThem) {
  using enum PermissionAnswer;
  const struct {
    int sdkVersion;
    bool isAllowed;
    // Without a value the dialog itself fails.
    std::optional<PermissionAnswer> answer;
    const char* events;
    // An answer holds for the second start, hence one question. A failed dialog settles nothing,
    // so the service and the bridge both ask at each start, which makes four.
    int questionsOfTwoStarts;
    const char* shown;
  } cases[] = {
      {33, false, Granted, "notification_consent accepted startup; ", 1, "25th 03:00 midDay; "},
      {33, false, Denied, "notification_consent denied deny_regular startup; ", 1, ""},
      {33, false, DeniedForGood, "notification_consent denied deny_dont-ask startup; ", 1, ""},
      {33, true, Denied, "notification_consent accepted startup; ", 0, "25th 03:00 midDay; "},
      {32, true, Denied, "", 0, "25th 03:00 midDay; "},
      {33, false, {}, "notification_consent error no dialog startup; notification_consent error no dialog; ", 4, ""}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.events);
    platform->sdkVersion = each.sdkVersion;
    platform->isAllowed = each.isAllowed;
    platform->answer = each.answer;
    platform->questions = 0;
    // A folder for each case, numbered by its place in the table, so that no stored answer reaches
    // the next case.
    const std::filesystem::path own = folder / std::to_string(&each - cases);
    {
      // The inner block ends the first start before the second begins on the same folder.
      NotifiedGame game(own, platform);
      EXPECT_EQ(game.TakeEvents(), each.events);
      EXPECT_EQ(game.test.Logged("Error occured while trying to request permission: no dialog"), !each.answer);
    }
    NotifiedGame game(own, platform);
    EXPECT_EQ(platform->questions, each.questionsOfTwoStarts);
    game.Leave();
    // Nine hours are enough for midDay, due at 03:00, and too few for the others.
    game.Pass(hours(9));
    EXPECT_EQ(platform->TakeShown(), each.shown);
  }
}

// Replaces the six notifications of the game by a single one, "own", due in two hours, and
// compares the list after the document's changes.
TEST_F(LocalNotificationsTest, AreChangedByTheSettingsDocument) {
  // One notification of the game, and what the document makes of it. It's Tuesday, 19:00.
  const struct {
    // Entries for the JSON list, without its brackets, so that a case can hold none or several.
    // Two entries with the id "a" end as one notification, with the time of the first and the
    // title of the second.
    const char* toAdd;
    const char* toRemove;
    // Sorted by the time they are due. "own" comes at 21:00, so a local date of 20:00 stands
    // before it, and 20:30 UTC, which is 21:30 here, after it. 17:59 UTC is 18:59, already past,
    // and drops out.
    const char* notifications;
    const char* error = "";
  } cases[] = {
      {R"({"callbackData": "own", "title": "New"})", "", "own 2 Hours New Text"},
      {R"({"callbackData": "own", "duration": 3, "timeUnit": "dAYS", "message": "Hi"})", "", "own 3 Days Own Hi"},
      {R"({"callbackData": "own", "timeUnit": "Fortnights"})", "", "own 2 Seconds Own Text",
       "Failed parsing time unit Fortnights"},
      {R"({"callbackData": "OWN", "message": "M"})", "", "own 2 Hours Own Text"},
      {R"({"duration": 1, "timeUnit": "Hours", "message": "M"})", "", "own 2 Hours Own Text"},
      {R"({"callbackData": "a", "duration": 1, "timeUnit": "1", "message": "M"}, {"callbackData": "a", "title": "T"})",
       "", "a 1 Minutes T M, own 2 Hours Own Text"},
      {R"({"callbackData": "a", "date": "2026-03-24T20:00:00.000Z", "isLocalDate": true, "message": "M"})", "",
       "a 03/24/2026 20:00:00  M, own 2 Hours Own Text"},
      {R"({"callbackData": "a", "date": "2026-03-24T20:30:00.000Z", "message": "M"})", "",
       "own 2 Hours Own Text, a 03/24/2026 21:30:00  M"},
      {R"({"callbackData": "a", "date": "2026-03-24T17:59:00Z", "message": "M"})", "", "own 2 Hours Own Text"},
      {R"({"callbackData": "a", "date": "soon", "message": "M"})", "", "own 2 Hours Own Text",
       "Failed parsing date soon"},
      {R"({"callbackData": "a", "duration": 2147483647, "timeUnit": "Years", "message": "M"})", "",
       "own 2 Hours Own Text, a 2147483647 Years  M"},
      {"", R"({"callbackData": "other"})", "own 2 Hours Own Text"},
      {R"({"callbackData": "own", "title": "New"})", R"({"callbackData": "own"})", ""}};
  for (const auto& each : cases) {
    NotifiedGame game(
        folder, platform,
        fmt::format(R"({{"local_notifications": {{"notificationsToAdd": [{}], "notificationsToRemove": [{}]}}}})",
                    each.toAdd, each.toRemove));
    std::string notifications;
    // Removes the scheduler of the bridge, which would add its six to every list.
    game.notifications->ResetAllActionsOnApplicationClose();
    game.notifications->AddNotificationScheduler(
        [](std::vector<Notif>& list) { list.emplace_back(2, TIME_UNITS::Hours, "Own", "Text", "own"); });
    const std::vector<Notif> planned = game.notifications->GetNotificationToSchedule();
    for (const Notif& notif : planned) {
      const std::string time = notif.fixedDate ? DateText(notif.date)
                                               : fmt::format("{} {}", notif.duration, engine::EnumText(notif.timeUnit));
      notifications += fmt::format("{}{} {} {} {}", notifications.empty() ? "" : ", ", notif.callbackData, time,
                                   notif.title, notif.message);
    }
    EXPECT_EQ(notifications, each.notifications) << each.toAdd;
    EXPECT_TRUE(game.test.Logged(each.error)) << each.toAdd;
    game.Leave();
    // Leaving must send exactly what the list promised, also when that is nothing.
    EXPECT_EQ(platform->sent.size(), planned.size()) << each.toAdd;
  }
}

// Starts the services twice more and expects six notifications, not eighteen, and each event a
// single time.
TEST_F(LocalNotificationsTest, AreSentOnceHoweverOftenTheServicesStart) {
  NotifiedGame game(folder, platform);
  for (int start = 0; start < 2; ++start) {
    // The reset takes the listeners off the old controller before AsyncInit makes a new one.
    game.notifications->ResetService();
    game.notificationAnalytics->ResetService();
    game.test.Await(game.notificationAnalytics->AsyncInit());
    game.test.Await(game.notifications->AsyncInit());
    game.test.Await(game.bridge->AsyncInit());
  }
  game.TakeEvents();
  game.Leave();
  EXPECT_EQ(platform->sent.size(), 6u);
  // Touches the first of them, midDay, which then brings the open and the tapped event at the
  // return.
  platform->Touch(1);
  game.Return();
  // The sent dates are local times and the tapped date is UTC, so midDay appears as 03:00 and as
  // 02:00. oneWeek falls on the 31st, after the change of the clocks, at 20:00 instead of 19:00.
  EXPECT_EQ(
      game.TakeEvents(),
      "notification_sent midDay 03/25/2026 03:00:00 True; notification_sent oneDay 03/25/2026 18:00:00 True; "
      "notification_sent oneAndHalfDay 03/26/2026 06:00:00 True; notification_sent twoDay 03/26/2026 19:00:00 True; "
      "notification_sent threeDay 03/27/2026 19:00:00 True; notification_sent oneWeek 03/31/2026 20:00:00 True; "
      "notification_open midDay 1; notification_tapped midDay 03/25/2026 02:00:00 +00:00 True; ");
  game.Leave();
  game.TakeEvents();
  // A return without a touch must not report the earlier notification again.
  game.Return();
  EXPECT_EQ(game.TakeEvents().find("notification_tapped"), std::string::npos) << "that was the time before";
}

// Three starts overlap, since each begins one second after the last and the answer takes five.
TEST_F(LocalNotificationsTest, HaveOneServiceAlsoWhenItStartsAgainWhileThePlayerIsAsked) {
  NotifiedGame game(folder, platform);
  // Forgets the stored answer; together with the missing permission this makes the service ask
  // again.
  game.local->DeleteKey(ANotificationsController::NotificationSettingsStatusChangedKey);
  platform->isAllowed = false;
  platform->secondsToAnswer = 5;
  std::vector<engine::Task<ServiceInitializationResponse>> starts;
  for (int start = 0; start < 3; ++start) {
    game.notifications->ResetService();
    starts.push_back(game.notifications->AsyncInit());
    game.test.Seconds(1);
  }
  // Long enough for all three questions to be answered and the starts to run to their end.
  game.test.Seconds(10);
  for (const auto& start : starts) EXPECT_TRUE(start.IsCompletedSuccessfully());
  // The first start to go on creates the debug object, and the others find it there.
  EXPECT_EQ(engine::SceneWorld::Current().FindAll<LocalNotificationsDebug>().size(), 1u);
  // Registers the table with the controller that the last start has left in place.
  game.test.Await(game.bridge->AsyncInit());
  game.Leave();
  EXPECT_EQ(platform->sent.size(), 6u);
}

// The player leaves after the notifications service has started but before the bridge has
// registered its scheduler.
TEST_F(LocalNotificationsTest, CallAlsoThoseWhoLeaveWhileTheServicesStart) {
  NotifiedGame game(folder, platform);
  // Takes the services manager back to before the initialization, so that Begin can complete it
  // once more.
  ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INSTANTIATED);
  game.notifications->ResetService();
  game.test.Await(game.notifications->AsyncInit());
  // The restarted service has no entries from the bridge yet, so this leaving alone can't send the
  // six.
  game.Leave();
  game.test.Await(game.bridge->AsyncInit());
  // Ends the initialization while the focus is still away, upon which the service cancels and
  // schedules again, now with the table.
  game.Begin();
  EXPECT_EQ(platform->sent.size(), 6u);
  game.Return();
  EXPECT_TRUE(platform->sent.empty());
}

// Follows the id and the metadata of a touched notification to the event and to analytics, and
// then tries extras of messages that the game didn't schedule.
TEST_F(LocalNotificationsTest, TellWhichOneBroughtThePlayerBack) {
  NotifiedGame game(folder, platform);
  std::string opened;
  game.notifications->OnAppLaunchedFromNotification.Add([&](const std::string& id) { opened += id; });
  engine::SceneWorld::Current().FindFirst<LocalNotificationsDebug>()->ShowTestNotif();
  game.Leave();
  // Due after ten seconds, the test notification comes before the table's entries, the earliest of
  // which takes eight hours.
  ASSERT_EQ(platform->sent.front().intentData, "test-notif-callback-data");
  // The metadata is stored under the notification's number, so that it can be found again after
  // the touch.
  EXPECT_EQ(game.local->GetAllData()[ANotificationsController::NotificationsMetadataStructKey],
            R"({"keys":["1"],"values":[{"context":{"m_keys":["location"],"m_values":["in-game_editor"]}}]})");
  platform->Touch(1);
  game.TakeEvents();
  game.Return();
  EXPECT_EQ(opened, "test-notif-callback-data");
  EXPECT_NE(game.TakeEvents().find("notification_open in-game_editor test-notif-callback-data 1;"), std::string::npos);

  // The name in the event is the message's label, or else the data beside it, or else the outer
  // data: "label" beats "eggs", an empty label gives way to "eggs", and "all" is used when the
  // inner part has neither. The sending time may be a number or a text and is 1970 when missing; a
  // fireTime too large for a date ends at the last second of 9999.
  const std::pair<const char*, const char*> messages[] = {
      {R"({"gcm.n.analytics_data": {"google.c.a.c_l": "Spring", "google.c.a.ts": 1774375200, "from": "7",
           "google.c.a.m_l": "", "data": "eggs"}, "data": "no"})",
       "notification_tapped eggs 03/24/2026 18:00:00 +00:00 7 Spring False; "},
      {R"({"gcm.n.analytics_data": {"google.c.a.m_l": "label", "data": "eggs"}})",
       "notification_tapped label 01/01/1970 00:00:00 +00:00 False; "},
      {R"({"gcm.n.analytics_data": {"google.c.a.ts": "1774375200", "from": 7}, "data": "all"})",
       "notification_tapped all 03/24/2026 18:00:00 +00:00 7 False; "},
      {R"({"fireTime": 9223372036854775807, "data": "own"})",
       "notification_tapped own 12/31/9999 23:59:59 +00:00 True; "},
      {"[]", ""},
      {"{\"", ""}};
  for (const auto& [extras, event] : messages) {
    game.Leave();
    platform->TouchMessage(extras);
    game.test.Frames(3);
    game.Return();
    const std::string events = game.TakeEvents();
    // When there is no such event, find gives npos, and the limit to the text's size turns that
    // into an empty string instead of an exception from substr.
    EXPECT_EQ(events.substr(std::min(events.find("notification_tapped"), events.size())), event);
  }
  EXPECT_TRUE(game.test.Logged("The notification that opened the game can't be read"));
}

// Checks the limit of 500 with one notification too many, then the switch in the settings.
TEST_F(LocalNotificationsTest, AreAsManyAsThePlatformKeepsAndNoneWhenTheyAreOff) {
  NotifiedGame game(folder, platform);
  game.notifications->ResetAllActionsOnApplicationClose();
  game.notifications->AddNotificationScheduler([](std::vector<Notif>& list) {
    // Added from the latest to the earliest, so that keeping the first 500 as they were added
    // would drop the wrong one.
    for (int hour = 501; hour > 0; --hour) list.emplace_back(hour, TIME_UNITS::Hours, "", "Text", std::to_string(hour));
  });
  game.Leave();
  EXPECT_TRUE(game.test.Logged("Too many notifications, only 500 allowed (had 501!)"));
  ASSERT_EQ(platform->sent.size(), 500u);
  // The one for hour 501 was dropped, as the latest, so hour 500 is now the last.
  EXPECT_EQ(platform->sent.back().intentData, "500");
  // An empty title is replaced by the one from the settings.
  EXPECT_EQ(platform->sent.back().title, "Vantor");
  game.Return();
  LocalNotificationsSettings::Instance()->AreNotificationsEnabled = false;
  game.Leave();
  EXPECT_TRUE(platform->sent.empty());
}

}  // namespace
}  // namespace vantor
