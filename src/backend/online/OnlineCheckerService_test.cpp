/*
 * Runs the checker with real ping and analytics services against a scripted server and a clock
 * that the tests move. Status changes and actions write their names into one list, done, so the
 * tests can compare the order between the two. Stopping the server, changing the reachability and
 * moving the focus play the network and the user.
 */
#include "backend/online/OnlineCheckerService.h"

#include <gtest/gtest.h>

#include <thread>

#include "backend/online/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/content/Content.h"
#include "engine/system/Device.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using Names = std::vector<std::string>;

struct OnlineCheckerServiceTest : testing::Test {
  OnlineCheckerServiceTest() {
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ConnectTo(server);
    engine::Device::Current().reachability = [this] { return reachability; };
  }
  // The services that the checker binds are served before it. The listener is added last, so the
  // status change of the startup check doesn't show up in done.
  void Start() {
    Serve<MainThreadExecutor>(test);
    Serve<DataCacheLocal>(test);
    analytics = Serve<AnalyticsService>(test);
    ping = Serve<PingProxyService>(test);
    checker = Serve<OnlineCheckerService>(test);
    checker->OnOnlineStatusChanged.Add([this](OnlineStatus status) { done.push_back(engine::EnumText(status)); });
  }
  OnlineCheckerService::Action Note(std::string name) {
    return [this, name] { done.push_back(name); };
  }
  void Check() { test.Await(checker->AsyncOnlineCheck()); }
  std::string Property() const {
    // Empty when the property was never set, which differs from "False".
    for (const auto& [key, value] : analytics->UserProperties()->Parameters()) {
      if (key == "is_online") return value;
    }
    return "";
  }

  engine::TestApp test;
  engine::ScriptedServer server;
  engine::NetworkReachability reachability = engine::NetworkReachability::ReachableViaLocalAreaNetwork;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<PingProxyService> ping;
  engine::Ref<OnlineCheckerService> checker;
  Names done;
};

TEST_F(OnlineCheckerServiceTest, WhatWaitsRunsInItsOrderWhenTheNetworkComes) {
  server.Stop();
  Start();
  EXPECT_EQ(checker->TryGetCurrentStatus(), OnlineStatus::OFFLINE);
  // The status began as OFFLINE and stayed so, hence there was no change to report to analytics.
  EXPECT_EQ(Property(), "");
  const auto first = Note("first"), dropped = Note("dropped");
  checker->DoWhenOnline(first);
  checker->DoWhenOnline([] { throw engine::Error("an action that fails"); });
  checker->DoWhenOnline(dropped);
  checker->DoWhenOnline(Note("second"));
  // Asked for a second time, so it moves behind "second".
  checker->DoWhenOnline(first);
  checker->CancelDoWhenOnline(dropped);
  // From another thread the call is only posted; the action joins the list once the main thread
  // handles it.
  std::thread([&] { checker->DoWhenOnline(Note("from a thread")); }).join();
  Check();
  EXPECT_EQ(done, Names());

  server.Start();
  Check();
  // The event comes before the actions. The failing one leaves a log entry and doesn't stop those
  // behind it.
  EXPECT_EQ(done, (Names{"ONLINE", "second", "first", "from a thread"}));
  EXPECT_TRUE(test.Logged("an action that fails"));
  EXPECT_EQ(Property(), "True");

  checker->DoWhenOnline(Note("now"));
  EXPECT_EQ(done.back(), "now");
  Check();
  // Four entries from the first success and "now" make five; a further check neither repeats the
  // event nor runs an action again.
  EXPECT_EQ(done.size(), 5u);
}

TEST_F(OnlineCheckerServiceTest, ChecksByItselfWhileItHasTheFocus) {
  Start();
  EXPECT_TRUE(checker->TryIsOnline());
  const auto probes = [this] { return server.Requests().size(); };
  // The early ping, the start of the ping service and the startup check share one request through
  // the running probe or the cache.
  EXPECT_EQ(probes(), 1u);
  // Five seconds are the default refreshInterval; the half second after them gives the probe time
  // to end.
  static_cast<engine::SteppedClock&>(test.app.Clock()).Advance(5);
  test.Seconds(0.5);
  EXPECT_EQ(probes(), 2u);

  test.app.SetFocus(false);
  // Long enough for two intervals, both skipped without the focus.
  test.Seconds(12);
  EXPECT_EQ(probes(), 2u);

  reachability = engine::NetworkReachability::NotReachable;
  test.app.SetFocus(true);
  // No frame has run since the focus came back: this status is set before the check waits for
  // anything.
  EXPECT_EQ(done, Names{"OFFLINE"});
  test.app.SetFocus(false);
  reachability = engine::NetworkReachability::ReachableViaLocalAreaNetwork;
  test.app.SetFocus(true);
  // Outlasts the 3 seconds of checkOnFocusDelay and leaves time for the probe.
  test.Seconds(3.5);
  EXPECT_EQ(done, (Names{"OFFLINE", "ONLINE"}));
}

TEST_F(OnlineCheckerServiceTest, AResetWhileOfflineOrDuringACheckLeavesTheStatusOpen) {
  server.Stop();
  Start();
  checker->ResetService();
  // ResetService alone doesn't open the status; this event does, because the checker was offline.
  ServicesManagerEvents::InvokeOnServicesReset();
  EXPECT_EQ(checker->TryGetCurrentStatus(), std::nullopt);
  server.Start();
  EXPECT_TRUE(test.Await(checker->IsOnline()));
  ServicesManagerEvents::InvokeOnServicesReset();
  EXPECT_TRUE(checker->TryIsOnline());

  // A silent server keeps the probe open, so the reset of the ping service meets it halfway and
  // the check ends as Cancelled.
  server.Once("", {.fault = engine::ScriptedServer::Fault::Silence});
  const auto check = checker->AsyncOnlineCheck();
  test.Frames(2);
  ping->ResetService();
  test.Await(check);
  EXPECT_EQ(checker->TryGetCurrentStatus(), std::nullopt);
  EXPECT_TRUE(test.Await(checker->IsOnline()));
}

}  // namespace
}  // namespace vantor
