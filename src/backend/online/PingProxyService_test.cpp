/*
 * Checks the probe against a scripted server: how many requests go out, what each kind of failure
 * reports, and what a reset or a missing network does. The service is created by the fixture, so
 * its early ping is pending in each test and counts among the requests once frames run.
 */
#include "backend/online/PingProxyService.h"

#include <gtest/gtest.h>

#include "backend/online/Testing.h"
#include "engine/content/Content.h"
#include "engine/system/Device.h"

namespace vantor {
namespace {

using Answer = engine::ScriptedServer::Answer;
using Fault = engine::ScriptedServer::Fault;

struct PingProxyServiceTest : testing::Test {
  PingProxyServiceTest() {
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ConnectTo(server);
    engine::Device::Current().reachability = [this] { return reachability; };
    ping = engine::New<PingProxyService>();
  }
  // Asks for a new probe unless the cache is allowed, and runs the application until the answer is
  // there.
  PingProxyService::Response Ping(bool allowCache = false) { return test.Await(ping->PingAsync(allowCache)); }

  engine::TestApp test;
  engine::ScriptedServer server;
  engine::NetworkReachability reachability = engine::NetworkReachability::ReachableViaLocalAreaNetwork;
  engine::Ptr<PingProxyService> ping;
};

TEST_F(PingProxyServiceTest, AsksByItselfAndOnceForAllWhoWait) {
  // The second call forbids the cache, yet it joins the probe of the first instead of sending its
  // own.
  const auto first = ping->PingAsync(true), second = ping->PingAsync(false);
  test.Frames(2);
  EXPECT_EQ(ping->TryGetLastResponse(), nullptr);
  const auto answer = test.Await(first);
  EXPECT_EQ(answer->Result, PingResult::Success);
  EXPECT_TRUE(answer->Headers.contains("date"));
  // Compares pointers: both callers hold the same response object.
  EXPECT_EQ(test.Await(second), answer);
  EXPECT_EQ(Ping(true), answer);
  // One request serves the early ping, both waiting calls and the cached one.
  ASSERT_EQ(server.Requests().size(), 1u);
  EXPECT_EQ(server.Requests()[0].method, "HEAD");
}

TEST_F(PingProxyServiceTest, TellsWhatWentWrongAndRemembersIt) {
  // A success first, so that the silent case below gets the short timeout and reports 2s instead
  // of 5s.
  Ping();
  const struct {
    Answer answer;
    PingResult result;
    std::string details;
  } cases[] = {
      {{.fault = Fault::Silence}, PingResult::Timeout, "Request timed out after 2s."},
      {{.status = 503}, PingResult::Error, ""},
      {{.status = 404}, PingResult::Error, ""},
  };
  for (const auto& [answer, result, details] : cases) {
    server.Once("", answer);
    const auto response = Ping();
    EXPECT_EQ(response->Result, result);
    EXPECT_FALSE(response->Details.empty());
    if (!details.empty()) EXPECT_EQ(response->Details, details);
    // Failures are cached like successes, so the same object comes back without a new request.
    EXPECT_EQ(Ping(true), response);
  }
  server.Stop();
  EXPECT_EQ(Ping()->Result, PingResult::Error);
}

TEST_F(PingProxyServiceTest, AResetIsNoAnswer) {
  server.Once("", {.fault = Fault::Silence});
  const auto cancelled = ping->PingAsync(false);
  // Longer than the 0.2 seconds that the first probe waits, so the request is under way when the
  // reset comes.
  test.Seconds(0.5);
  ping->ResetService();
  EXPECT_EQ(test.Await(cancelled)->Result, PingResult::Cancelled);
  EXPECT_EQ(ping->TryGetLastResponse(), nullptr);
  // The cache is allowed but empty after the reset, so this sends a new probe.
  EXPECT_EQ(Ping(true)->Result, PingResult::Success);
}

TEST_F(PingProxyServiceTest, SendsNothingWithoutANetworkOrAnAddress) {
  reachability = engine::NetworkReachability::NotReachable;
  EXPECT_EQ(Ping()->Details, "Network not reachable.");
  // An empty address counts as offline mode even though offlineMode is false.
  PingProxyConfig::Instance()->uriToPing.clear();
  EXPECT_EQ(Ping(), PingResponse::OfflineModeResponse());
  ConnectTo(server);
  PingProxyConfig::Instance()->offlineMode = true;
  EXPECT_EQ(Ping(), PingResponse::OfflineModeResponse());
  // Covers the early ping too, which also finds no network or address to ask.
  EXPECT_TRUE(server.Requests().empty());
}

}  // namespace
}  // namespace vantor
