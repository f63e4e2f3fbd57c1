/*
 * Tests desktop notifications over a real dbus-daemon on a private socket, with the test's own
 * connection playing the desktop. The player's clock is stepped by hand, while the daemon works in
 * real time, which is why some loops sleep or step repeatedly. A test that needs a desktop creates
 * the bus first and the desktop second, so they are also destroyed in the right order. What the
 * desktop was asked for comes back as one line of text to compare.
 */
#include "meta/notifications/DesktopNotifications.h"

#include <dbus/dbus.h>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <array>
#include <thread>

#include "meta/notifications/AnalyticsNotificationService.h"
#include "meta/notifications/LocalNotificationBridgeService.h"
#include "meta/notifications/LocalNotificationsService.h"
#include "meta/notifications/LocalNotificationsSettings.h"
#include "session/tracker/Testing.h"

namespace vantor {
namespace {

// Where programs find a message bus of the test's own while one lives. They look up its address only once.
class PrivateBus {
 public:
  // The last argument overwrites an address that the environment already has, so the tests don't
  // reach the user's own desktop.
  static void SetAddress() { setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + Path()).c_str(), 1); }
  PrivateBus() {
    std::array<int, 2> ready{};
    EXPECT_EQ(pipe(ready.data()), 0);
    // Built before the fork, because the path contains the process id and the child would get a
    // different one. The daemon prints its address to the pipe, which tells the parent that it is
    // up.
    const std::string address = "--address=unix:path=" + Path(), print = fmt::format("--print-address={}", ready[1]);
    _daemon = fork();
    if (_daemon == 0) {
      // The kernel kills the daemon when its parent dies, so a crashed test leaves none running.
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      execlp("dbus-daemon", "dbus-daemon", "--session", "--nofork", "--nopidfile", address.c_str(), print.c_str(),
             nullptr);
      _exit(1);
    }
    // The parent has to close its writing end. Otherwise the read below would wait forever when
    // the daemon can't be started, instead of returning 0.
    close(ready[1]);
    char first = 0;
    EXPECT_EQ(read(ready[0], &first, 1), 1) << "dbus-daemon doesn't run";
    close(ready[0]);
  }
  ~PrivateBus() {
    kill(_daemon, SIGTERM);
    // Waits for the daemon to end, which leaves no zombie and makes sure that it is done with the
    // socket before the file is removed.
    waitpid(_daemon, nullptr, 0);
    std::filesystem::remove(Path());
  }

 private:
  static std::string Path() { return testing::TempDir() + "bus" + std::to_string(getpid()); }
  pid_t _daemon;
};

// Stands for what shows notifications on a desktop.
class Desktop {
 public:
  Desktop() {
    // A private connection, so the desktop doesn't share one with the code under test, which runs
    // in the same process.
    _bus = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
    // By default libdbus exits the whole process when a bus connection is lost.
    dbus_connection_set_exit_on_disconnect(_bus, false);
    dbus_bus_request_name(_bus, "org.freedesktop.Notifications", 0, nullptr);
  }
  ~Desktop() {
    // libdbus wants a private connection closed before its last reference is dropped.
    dbus_connection_close(_bus);
    dbus_connection_unref(_bus);
  }
  // The next thing that it is asked for; nothing when that takes longer than this.
  std::string Take(int milliseconds = 5000) {
    std::string calls;
    // Each Read waits up to 10 ms for traffic, so 5000 allows at most 500 tries. The loop stops at
    // the first one that brings a call.
    for (int waited = 0; calls.empty() && waited < milliseconds; waited += 10) calls = Read();
    return calls;
  }
  void Touch(uint32_t id) {
    DBusMessage* signal =
        dbus_message_new_signal("/org/freedesktop/Notifications", "org.freedesktop.Notifications", "ActionInvoked");
    // In the desktop notification protocol this is the key of the action for a click on the
    // notification itself.
    const char* action = "default";
    dbus_message_append_args(signal, DBUS_TYPE_UINT32, &id, DBUS_TYPE_STRING, &action, DBUS_TYPE_INVALID);
    Send(signal);
  }

 private:
  std::string Read() {
    std::string calls;
    dbus_connection_read_write(_bus, 10);
    while (DBusMessage* call = dbus_connection_pop_message(_bus)) {
      if (dbus_message_is_method_call(call, "org.freedesktop.Notifications", "Notify")) {
        const char *sender = "", *icon = "", *title = "", *text = "";
        uint32_t replaced = 0;
        // Checks the full argument list, including the actions, hints and timeout that aren't read
        // below.
        EXPECT_STREQ(dbus_message_get_signature(call), "susssasa{sv}i");
        // The strings point into the message, so they must be used before it is unreferenced at
        // the end of the loop.
        dbus_message_get_args(call, nullptr, DBUS_TYPE_STRING, &sender, DBUS_TYPE_UINT32, &replaced, DBUS_TYPE_STRING,
                              &icon, DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &text, DBUS_TYPE_INVALID);
        calls += fmt::format("{}: {}: {}; ", sender, title, text);
        DBusMessage* answer = dbus_message_new_method_return(call);
        // Counts up before use from 40, so the first notification gets 41, which can't be mistaken
        // for the game's own id 1.
        dbus_message_append_args(answer, DBUS_TYPE_UINT32, &++_lastId, DBUS_TYPE_INVALID);
        Send(answer);
      } else if (dbus_message_is_method_call(call, "org.freedesktop.Notifications", "CloseNotification")) {
        uint32_t id = 0;
        dbus_message_get_args(call, nullptr, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
        calls += fmt::format("close {}; ", id);
      }
      dbus_message_unref(call);
    }
    return calls;
  }
  void Send(DBusMessage* message) {
    dbus_connection_send(_bus, message, nullptr);
    // Without the flush the message could stay queued, as the test may not touch this connection
    // again for a while.
    dbus_connection_flush(_bus);
    dbus_message_unref(message);
  }
  DBusConnection* _bus;
  uint32_t _lastId = 40;
};

struct DesktopNotificationsTest : testing::Test {
  DesktopNotificationsTest() {
    PrivateBus::SetAddress();
    // The channel's name becomes the sender, which is the "Vantor: " at the start of the expected
    // texts.
    notifications->RegisterChannel({.name = "Vantor"});
  }
  void Send(const char* id, int seconds) {
    notifications->SendNotification({.title = id,
                                     .text = "Tom & <b>Jerry",
                                     .fireTime = test.app.Clock().UtcNow() + std::chrono::seconds(seconds),
                                     .intentData = id});
  }

  engine::TestApp test;
  engine::Ptr<DesktopNotifications> notifications = engine::New<DesktopNotifications>();
};

TEST_F(DesktopNotificationsTest, ComeWhileTheGameRunsInTheBackground) {
  const PrivateBus bus;
  Desktop desktop;
  Send("first", 10);
  Send("second", 20);
  // Just short of the first notification's 10 seconds; the next step goes to 10.1 and past it.
  test.Seconds(9.9);
  EXPECT_EQ(desktop.Take(50), "");
  test.Seconds(0.2);
  // The text is sent as markup, so "&" and "<" are escaped while ">" stays as it is.
  EXPECT_EQ(desktop.Take(), "Vantor: first: Tom &amp; &lt;b>Jerry; ");
  test.Seconds(0.2);
  EXPECT_FALSE(notifications->TakeOpenedNotification());
  desktop.Touch(41);
  // Fetching the extras also reads the bus, so no frames are needed here. It empties only the
  // extras, and the opened notification can still be taken afterwards.
  for (int i = 0; i < 500 && notifications->TakeNotificationExtras().empty(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  const auto opened = notifications->TakeOpenedNotification();
  ASSERT_TRUE(opened);
  // The id from SendNotification, not the 41 that the desktop gave.
  EXPECT_EQ(opened->Identifier, "1");
  EXPECT_EQ(opened->CallbackData, "first");
  EXPECT_FALSE(notifications->TakeOpenedNotification());
  notifications->CancelAllNotifications();
  EXPECT_EQ(desktop.Take(), "close 41; ");
  // Goes well past the 20 seconds at which the second one was due, to show that the cancel stopped
  // its wait.
  test.Seconds(20);
  EXPECT_EQ(desktop.Take(50), "");
}

TEST_F(DesktopNotificationsTest, ShowDamagedTexts) {
  const PrivateBus bus;
  Desktop desktop;
  // The byte 0xff is never valid in UTF-8, which D-Bus requires of its strings, so U+FFFD is
  // expected in its place.
  Send("a\xffz", 1);
  test.Seconds(1.1);
  EXPECT_EQ(desktop.Take(), "Vantor: a\uFFFDz: Tom &amp; &lt;b>Jerry; ");
}

TEST_F(DesktopNotificationsTest, ThatComeWhenThePlayerIsBackAreClosedAtOnce) {
  const PrivateBus bus;
  Desktop desktop;
  Send("late", 1);
  test.Seconds(1.1);
  // The desktop hasn't read the request yet, so there is no id to close at this point.
  notifications->CancelAllNotifications();
  EXPECT_EQ(desktop.Take(), "Vantor: late: Tom &amp; &lt;b>Jerry; ");
  std::string calls;
  // Take has now made the desktop answer with 41. The steps let the polling loop read that answer
  // and close the notification.
  for (int i = 0; i < 500 && calls.empty(); ++i) {
    test.Seconds(0.1);
    calls = desktop.Take(10);
  }
  EXPECT_EQ(calls, "close 41; ");
}

TEST_F(DesktopNotificationsTest, ComeAgainWithTheBus) {
  // There is no bus yet, so this one is lost, but the same object must find the buses that follow.
  // Each round ends with its bus, so the second round also covers a broken connection.
  Send("none", 1);
  test.Seconds(1.1);
  for (const char* id : {"first", "second"}) {
    const PrivateBus bus;
    Desktop desktop;
    Send(id, 1);
    test.Seconds(1.1);
    EXPECT_EQ(desktop.Take(), fmt::format("Vantor: {}: Tom &amp; &lt;b>Jerry; ", id));
  }
}

TEST_F(DesktopNotificationsTest, CallThePlayerOfAMinimisedGame) {
  const PrivateBus bus;
  Desktop desktop;
  ServeSession(test);
  Serve<AnalyticsNotificationService>(test);
  Serve<LocalNotificationsService>(test);
  Serve<LocalNotificationBridgeService>(test);
  test.app.SetFocus(false);
  test.app.SetPaused(true);
  // The clock jumps nine hours at once, and the frames after it let the tasks that have fallen due
  // run.
  dynamic_cast<engine::SteppedClock&>(test.app.Clock()).Advance(9 * 3600);
  test.Frames(3);
  EXPECT_EQ(desktop.Take(), "Vantor: Can you secure the enemy's secret supply cache? 💰: Play Vantor 🚂; ");
  EXPECT_EQ(desktop.Take(50), "");
}

TEST_F(DesktopNotificationsTest, AreMissingWithoutABusOrADesktopAndTheLogSaysSoOnce) {
  const auto told = [&] {
    return std::ranges::count_if(
        test.log, [](const engine::LogEntry& entry) { return entry.text.starts_with("No notifications are shown: "); });
  };
  const auto sendTwo = [&] {
    // A new object hasn't reported a failure yet, so each call of sendTwo starts its count afresh.
    notifications = engine::New<DesktopNotifications>();
    const auto before = told();
    Send("first", 1);
    Send("second", 2);
    // The bus answers in its own time.
    for (int i = 0; i < 500 && told() == before; ++i) {
      test.Seconds(0.1);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    // Sent after the failure was logged, to show that another one adds no second line.
    Send("third", 1);
    test.Seconds(2);
    return told() - before;
  };
  EXPECT_EQ(sendTwo(), 1);
  const PrivateBus bus;
  // Now a bus exists but nobody on it owns the name for notifications, so the failure comes as an
  // answer rather than from connecting.
  EXPECT_EQ(sendTwo(), 1);
  for (const engine::LogEntry& entry : test.log) EXPECT_EQ(entry.kind, engine::LogKind::Log) << entry.text;
}

}  // namespace
}  // namespace vantor
