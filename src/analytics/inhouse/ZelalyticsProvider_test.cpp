/*
 * Runs the services against a scripted server and checks what is published, when and how often. A
 * Program is one run on the test's folder; a second Program on the same folder stands for a
 * restart and finds what the first one stored. The tests move the clock by hand and read the new
 * batches with Take. The last test kills the program at random moments over many runs, and a
 * Ledger compares what was sent with what arrived.
 */
#include "analytics/inhouse/ZelalyticsProvider.h"

#include <gtest/gtest.h>

#include <fstream>
#include <random>
#include <set>

#include "analytics/inhouse/Testing.h"
#include "backend/online/Testing.h"
#include "core/services/GetService.h"
#include "engine/base/Testing.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/analytics/IsZelkorUserStatic.h"
#include "framework/analytics/StartupReporter.h"
#include "framework/startup/ServicesInitializer.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/storage/KilledProcess.h"

namespace vantor {
namespace {

using engine::ScriptedServer;
using Names = std::vector<std::string>;

// Each test gets a new fixture and so a folder of its own. The constructor writes the list of
// services there, before a Program mounts the content and starts them.
class ZelalyticsProviderTest : public testing::Test {
 protected:
  ZelalyticsProviderTest() {
    std::filesystem::create_directories(folder / "content/ZelkorServices/Core");
    std::ofstream(folder / "content/ZelkorServices/Core/ServicesManager.asset.json") << R"({
        "type": "Zelkor.ServicesManagerNS.ServicesInitializerSettings",
        "registeredServices": [
            "Zelkor.MainThreadExecutor", "Zelkor.DataCacheLocalNS.DataCacheLocal", "Zelkor.Analytics.AnalyticsService",
            "Zelkor.PingProxy.PingProxyService", "Zelkor.OnlineChecker.OnlineCheckerService",
            "Zelkor.Date.Utilities.OnlineDateService", "Zelkor.Zelalytics.ZelalyticsProvider"]})";
  }
  const engine::TestFolder folder;
};

// None stops the server before the start. Silent lets it run but leaves the routes "" and the
// token without an answer, so the start isn't awaited.
enum class Network { Good, None, Silent };

// One run of the program, from the end of its start on. Without an answer from the network that takes its time, and
// goes on.
struct Program {
  // The order matters: the folders, the server and its faults must be in place before the services
  // are made, since ZelalyticsProvider looks for its account and sends its first event in its
  // constructor.
  explicit Program(const std::filesystem::path& folder, bool hasServer = true, Network network = Network::Good) {
    engine::Application::Current().SetDataFolder(folder / "data");
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::Content::Current().Mount(folder / "content");
    ConnectTo(server);
    server.SetDate("Sun, 15 Jun 2025 15:06:40 GMT");  // when the test's clock begins
    if (hasServer) ConnectAnalyticsTo(server);
    if (network == Network::None) server.Stop();
    if (network == Network::Silent) {
      for (const char* route : {"", "oauth2/v4/token"}) server.On(route, {.fault = ScriptedServer::Fault::Silence});
    }
    StartupAnalytics::SetReporter(engine::New<StartupReporter>());
    engine::SceneObject::Create("Services")->Add<ServicesInitializer>();
    const auto start = ServicesInitializer::Instance()->InitializeServices();
    if (network != Network::Silent) test.Await(start);
    analytics = GetService<AnalyticsService>();
  }

  // The names in each batch that came since the last call.
  std::vector<Names> Take(const std::string& topic = "user_events") {
    std::vector<Names> all;
    for (const PublishedBatch& batch : PublishedTo(server, topic)) {
      Names& names = all.emplace_back();
      for (const Published& event : batch) names.push_back(event.data["name"].Value());
    }
    // PublishedTo gives the batches of the whole run, so the ones already handed out are cut off
    // the front. With 3 seen before and 5 now, the first 3 go, 5 is remembered and 2 are returned.
    // Each topic has its own count.
    size_t& seen = _seen[topic];
    all.erase(all.begin(), all.begin() + static_cast<std::ptrdiff_t>(std::exchange(seen, all.size())));
    return all;
  }

  engine::TestApp test{0.1};
  ScriptedServer server;
  engine::Ref<AnalyticsService> analytics;

 private:
  // How many batches of each topic Take has already handed out.
  std::map<std::string, size_t> _seen;
};

TEST_F(ZelalyticsProviderTest, EventsArriveInBatchesAndRevenueAtOnce) {
  Program run(folder);
  run.test.Seconds(6);
  std::vector<Names> start = run.Take();
  // This name must come once in a batch of its own, not among other events.
  EXPECT_EQ(std::ranges::count(start, Names{"temporary_user_id_attribution"}), 1);
  std::map<std::string, int> counts;
  for (const Names& batch : start) {
    for (const std::string& name : batch) ++counts[name];
  }
  EXPECT_EQ(counts["session_start"], 2);  // once early, once as it is
  EXPECT_EQ(run.server.Requests("token").size(), 1u);

  run.analytics->SendEvent("open shop", 2.5f, {{"tab", 1}});
  run.analytics->SendEvent("close shop");
  run.test.Seconds(0.5);
  // Ordinary events wait to be gathered; the purchase below is sent at once and must not pull them
  // along, because its kind has a controller of its own.
  EXPECT_EQ(run.Take(), std::vector<Names>());
  run.analytics->SendIapEvent({.productId = "gems", .unitPrice = 0.99, .quantity = 2}, {{"place", "shop"}});
  run.test.Seconds(0.5);
  EXPECT_EQ(run.Take(), std::vector<Names>{{"succeed_purchase"}});
  run.analytics->SendIapEvent({.productId = "gems"});
  run.analytics->SendIapEvent({.productId = "gems"});  // while the other one is on its way
  run.test.Seconds(0.5);
  // Two batches with one event each: the second purchase neither joins the request under way nor
  // gets lost.
  EXPECT_EQ(run.Take(), (std::vector<Names>{{"succeed_purchase"}, {"succeed_purchase"}}));
  run.test.Seconds(5);
  EXPECT_EQ(run.Take(), (std::vector<Names>{{"open_shop", "close_shop"}}));

  // The last request is the batch of the two shop events, so its first event is "open shop" with
  // the value 2.5 and the parameter "tab".
  const auto request = run.server.Requests("user_events:publish").back();
  EXPECT_EQ(request.path, "/v1/projects/trains/topics/user_events:publish");
  EXPECT_EQ(request.Header("Authorization"), "Bearer abc");
  const Published event = Open(request).at(0);
  std::string keys;
  // Each key is put in front of the others, so the expected text reads from the last key to the
  // first. The attributes further down are appended and read forwards.
  for (const std::string& key : event.data.AsObject().Keys()) keys = key + " " + keys;
  EXPECT_EQ(keys,
            "tab occurence system_session_id is_fresh_install is_online online_date online_date_source id name "
            "value user_id app_slug session_id session_number app_version app_build platform internet_status date ");
  EXPECT_EQ(event.data["value"].Value(), "2.5");
  EXPECT_EQ(event.data["session_number"].Value(), "0");
  EXPECT_TRUE(event.data["session_id"].Value().starts_with("temporary_"));
  std::string attributes;
  for (const std::string& key : event.attributes.AsObject().Keys()) attributes += key + " ";
  EXPECT_EQ(attributes,
            "online_date name app_slug app_version app_build platform is_zelkorer brevkit_version id date ");
  EXPECT_EQ(event.attributes["id"].Value(), event.data["id"].Value());
}

TEST_F(ZelalyticsProviderTest, WithoutServerAndKeyNothingIsStoredOrSent) {
  {
    Program run(folder, false);
    run.analytics->SendEvent("open shop");
    run.analytics->SendIapEvent({.productId = "gems"});
    run.test.Seconds(30);
    // HEAD requests may come from other services. Publishing or fetching a token would use another
    // method.
    for (const auto& request : run.server.Requests()) EXPECT_EQ(request.method, "HEAD");
    run.test.app.Quit();
  }
  // The first run has ended with its block, so what it writes when it quits is in the folder by
  // now.
  for (const auto& file : std::filesystem::directory_iterator(folder / "data/DataCacheLocal")) {
    EXPECT_EQ(file.path().string().find("Zelalytics"), std::string::npos) << file.path();
  }
}

TEST_F(ZelalyticsProviderTest, WhatComesWithoutANetworkIsSentAfterARestart) {
  {
    Program run(folder, true, Network::None);
    run.analytics->SendEvent("first");
    // Long enough for "first" to go into an earlier batch than the two events that follow.
    run.test.Seconds(6);
    run.analytics->SendEvent("second");
    run.analytics->SendEvent("third");
    run.test.Seconds(1);
    run.test.app.Quit();
    EXPECT_EQ(run.Take(), std::vector<Names>());
  }
  Program run(folder);
  run.test.Seconds(1);
  Names names;
  // Batches come newest first, but the events within one are in order. Thus {"second", "third"}
  // and then {"first"} are put together as first, second, third.
  for (const Names& batch : run.Take()) names.insert(names.begin(), batch.begin(), batch.end());  // the newest first
  // Drops the events of the start, such as session_start. The longest name of the test, "second",
  // has just 6 letters and stays.
  std::erase_if(names, [](const std::string& name) { return name.size() > 6; });
  EXPECT_EQ(names, (Names{"first", "second", "third"}));
}

TEST_F(ZelalyticsProviderTest, WhatHappensDuringASlowStartIsSafe) {
  {
    Program run(folder, true, Network::Silent);
    run.analytics->SendEvent("first");
    run.test.Seconds(1);
    EXPECT_FALSE(ServicesManager::Instance().IsInitialized());
    // Copied while the program still runs, so that nothing it writes at its end gets into the
    // copy. The copy then takes the place of the data folder.
    CopyAsKilled(folder / "data", folder / "killed");
  }
  std::filesystem::remove_all(folder / "data");
  std::filesystem::rename(folder / "killed", folder / "data");
  Program run(folder);
  run.test.Seconds(1);
  Names names;
  for (const Names& batch : run.Take()) names.insert(names.end(), batch.begin(), batch.end());
  // Exactly 1: the event outlived the kill and was not published twice.
  EXPECT_EQ(std::ranges::count(names, "first"), 1);
}

TEST_F(ZelalyticsProviderTest, ABatchThatTheServerRefusesIsSentAgain) {
  Program run(folder);
  run.test.Seconds(6);
  run.Take();
  run.server.Once("user_events:publish", {.status = 503});
  run.analytics->SendEvent("open shop");
  run.test.Seconds(11);
  // The same batch is listed twice because the server also records the request that it answers
  // with 503.
  EXPECT_EQ(run.Take(), (std::vector<Names>{{"open_shop"}, {"open_shop"}}));
  EXPECT_TRUE(run.test.Logged("Failed to send message to Pub/Sub. [ProtocolError][503]", engine::LogKind::Error));
  // Without a token none is even tried, and all goes on when there is one.
  run.server.On("oauth2/v4/token", {.status = 500});
  // After this wait the token "abc" is no longer used, or the purchase below would be published at
  // once.
  run.test.Seconds(3300);
  run.analytics->SendIapEvent({.productId = "gems"});
  run.test.Seconds(20);
  // Take also covers the 3300 seconds, so nothing at all was published since the batch that was
  // sent again.
  EXPECT_EQ(run.Take(), std::vector<Names>());
  run.server.On("oauth2/v4/token", {.body = R"({"access_token": "def"})"});
  run.test.Seconds(10);
  EXPECT_EQ(run.Take(), std::vector<Names>{{"succeed_purchase"}});
  EXPECT_EQ(run.server.Requests("user_events:publish").back().Header("Authorization"), "Bearer def");
}

TEST_F(ZelalyticsProviderTest, TheMakersOwnPeopleAreToldTwice) {
  Program run(folder);
  run.test.Seconds(6);
  // The start has published events by now, yet none of them to the second topic, as the user isn't
  // marked before the next line.
  EXPECT_EQ(run.Take("user_events_zelkorers"), std::vector<Names>());
  IsZelkorUserStatic::SetIsZelkorUser(true);
  run.analytics->SendConversionEvent("token", "played a lot");
  run.test.Seconds(1);
  EXPECT_EQ(run.Take().back(), Names{"sent_conversion_event"});
  EXPECT_EQ(run.Take("user_events_zelkorers").back(), Names{"sent_conversion_event"});
}

TEST_F(ZelalyticsProviderTest, ARestartOfTheServicesSendsNothingTwice) {
  Program run(folder);
  run.test.Seconds(6);
  // Leaves the batches of the first start out of the counts below.
  run.Take();
  ServicesInitializer::Instance()->ResetAllServices();
  // At this moment the provider has no controllers, so the event has to wait for the next
  // initialisation.
  run.analytics->SendEvent("between");
  run.test.Await(ServicesInitializer::Instance()->InitializeServices());
  run.test.Seconds(10);
  std::map<std::string, int> counts;
  for (const Names& batch : run.Take()) {
    for (const std::string& name : batch) ++counts[name];
  }
  EXPECT_EQ(counts["between"], 2);  // once early, once as it is
  // The new start tells of its session again, but just as often as a first start does.
  EXPECT_EQ(counts["session_start"], 2);
  EXPECT_EQ(counts["temporary_user_id_attribution"], 0);
}

TEST_F(ZelalyticsProviderTest, PropertiesArePublishedOnceUnlessTheyChange) {
  {
    Program run(folder);
    run.analytics->SetUserProperty("Favourite Wagon", "tesla");
    run.test.Seconds(10);
    const size_t count = run.Take("user_properties").size();
    // The same value again changes nothing in the stored list, and the change of focus only
    // triggers the flusher, which has nothing unpublished. So no message may follow.
    run.analytics->SetUserProperty("Favourite Wagon", "tesla");
    run.test.app.SetFocus(false);
    run.test.app.SetFocus(true);
    run.test.Seconds(10);
    EXPECT_EQ(run.Take("user_properties").size(), 0u);
    EXPECT_GE(count, 1u);
    const Published message = PublishedTo(run.server, "user_properties").back().at(0);
    EXPECT_EQ(message.data["favourite_wagon"].Value(), "tesla");
    for (const char* key : {"platform", "device_model", "device_memory_mb", "os_version", "install_mode",
                            "installer_name", "current_version", "user_id", "app_slug", "install_date"}) {
      EXPECT_NE(message.data[key], nullptr) << key;
    }
    run.test.app.Quit();
  }
  Program run(folder);
  run.test.Seconds(10);
  // Nothing was changed in this run, but a new controller begins with everything unpublished and
  // so sends the stored set once.
  EXPECT_EQ(run.Take("user_properties").size(), 1u);
}

TEST_F(ZelalyticsProviderTest, OlderPropertiesDontOvertakeNewerOnes) {
  Program run(folder);
  run.test.Seconds(10);
  run.Take("user_properties");
  // An answer takes longer than the three changes together: they come at 0, 0.2 and 0.4 seconds,
  // the first answer after about 1.
  run.server.On("v1/projects/trains/topics/user_properties:publish", {.body = "{}", .delay = 1});
  for (int stage = 1; stage < 4; ++stage) {
    run.analytics->SetUserProperty("stage", stage);
    run.test.Seconds(0.2);
  }
  // At 0.6 seconds the first request is still on its way and the other two changes wait for it.
  EXPECT_EQ(run.Take("user_properties").size(), 1u);
  run.test.Seconds(5);
  // One request for both waiting changes, as a flush takes the whole list as it is when its turn
  // comes. It tells stage 3; stage 2 is never sent by itself.
  EXPECT_EQ(run.Take("user_properties").size(), 1u);
  EXPECT_EQ(PublishedTo(run.server, "user_properties").back().at(0).data["stage"].Value(), "3");
}

TEST_F(ZelalyticsProviderTest, PropertiesOfEarlierVersionsAreTakenOver) {
  std::filesystem::create_directories(folder / "data/DataCacheLocal");
  // "Last Stage" and "last_stage" become the same key. The value under the old spelling, 4, must
  // win over 3.
  std::ofstream(folder / "data/DataCacheLocal/GoogleZelalyticsUserProps")
      << R"({"keys": ["Last Stage", "last_stage", "coins"], "values": ["4", "3", "7"]})";
  Program run(folder);
  run.test.Seconds(6);
  const JSONNode data = PublishedTo(run.server, "user_properties").back().at(0).data;
  EXPECT_EQ(data["last_stage"].Value(), "4");
  EXPECT_EQ(data["coins"].Value(), "7");
  EXPECT_FALSE(GetService<DataCacheLocal>()->HasDataKey("GoogleZelalyticsUserProps"));
}

// Follows all batches over many runs. Each run ends with a kill.
class Ledger {
 public:
  static constexpr double kDelay = 0.3;  // of each answer

  // Call this before Read for the same run: Read strikes out what arrived, and what is left counts
  // as lost.
  void Sent(int event, double age) { _ages[event] = age; }
  // What came in a run, with the moments when the network or the program went.
  void Read(const Program& run, const std::vector<double>& arrivals, const std::vector<double>& cuts) {
    const std::vector<PublishedBatch> batches = PublishedTo(run.server);
    // A batch counts as answered if no cut lies near its request or its answer. With an arrival at
    // 10.0, a cut between 9.8 and 10.5 leaves it in doubt, and then it may rightly come again.
    for (size_t i = 0; i < batches.size(); ++i) {
      // One may still come after the last frame.
      const bool isAnswered =
          i < arrivals.size() &&
          std::ranges::none_of(
              cuts, [&](double cut) { return cut >= arrivals[i] - 0.2 && cut <= arrivals[i] + kDelay + 0.2; });
      for (const Published& event : batches[i]) {
        // An event can come once early and once as it is. The flag keeps the two apart, so the
        // second isn't taken for a repetition.
        const std::string id = event.data["id"].Value() + event.data["is_early_event"].Value();
        EXPECT_FALSE(_answered.contains(id)) << "came again: " << event.data.ToString();
        if (isAnswered) _answered.insert(id);
        // Events of the program itself carry no number and give -1, which fits no entry, since the
        // test counts from 1.
        _ages.erase(engine::ParseInteger<int>(event.data["number"].Value()).value_or(-1));
      }
    }
  }
  // The age at its kill of the oldest event that never came.
  double OldestLost() const {
    double oldest = 0;
    for (const auto& [event, age] : _ages) oldest = std::max(oldest, age);
    return oldest;
  }
  size_t CountLost() const { return _ages.size(); }

 private:
  // By event number, the age at the kill. Entries go when the event arrives, in whichever run that
  // is.
  std::map<int, double> _ages;
  std::set<std::string> _answered;  // the server's answer came back
};

// 300 kills in all.
class ZelalyticsKillTest : public ZelalyticsProviderTest, public testing::WithParamInterface<unsigned> {};
// Range leaves out its end, so the seeds are 1 to 6.
INSTANTIATE_TEST_SUITE_P(Seeds, ZelalyticsKillTest, testing::Range(1u, 7u));

TEST_P(ZelalyticsKillTest, KillsAndCutsLoseAndRepeatNothingThatIsSafe) {
  constexpr int kKills = 50;
  // The seed is the parameter, so a failing case can be played again with the same choices.
  std::mt19937 random(GetParam());
  const auto chance = [&](double share) { return std::uniform_real_distribution(0.0, 1.0)(random) < share; };
  Ledger ledger;
  int number = 0;
  // One run, up to its kill. A calm one goes on until nothing comes any more.
  const auto play = [&](int frames, bool isCalm) {
    bool isConnected = isCalm || chance(0.7);
    Program run(folder, true, isConnected ? Network::Good : Network::None);
    run.server.On("oauth2/v4/token", {.body = R"({"access_token": "abc"})", .delay = Ledger::kDelay});
    run.server.On("v1/projects/trains/topics/user_events:publish", {.body = "{}", .delay = Ledger::kDelay});
    const auto now = [&] { return run.test.app.Clock().RealTime(); };
    std::vector<double> arrivals, cuts;
    std::vector<std::pair<int, double>> sent;
    // A calm run lasts until 12 seconds have passed since the last arrival, and ignores frames.
    // Any other run plays exactly that many frames and is then killed.
    const auto isOver = [&] { return isCalm ? now() > 12 + (arrivals.empty() ? 0 : arrivals.back()) : frames-- == 0; };
    while (!isOver()) {
      if (!isCalm && chance(0.02)) {
        // A return of the network counts as a cut just like its loss, since requests around either
        // moment have an uncertain end.
        isConnected ? run.server.Stop() : run.server.Start();
        isConnected = !isConnected;
        cuts.push_back(now());
      }
      if (!isCalm && chance(0.2)) {
        // Numbers go on over all the runs, so the ledger can find an event that arrives several
        // runs later.
        sent.emplace_back(++number, now());
        const AnalyticsContext context{{"number", number}};
        chance(0.1) ? run.analytics->SendIapEvent({.productId = "gems"}, context)
                    : run.analytics->SendEvent("shot", context);
      }
      run.test.Frames();
      // Only new places are filled with the present moment. If 2 requests grow to 4, the third and
      // fourth get it and the first two keep theirs.
      arrivals.resize(run.server.Requests("topics/user_events:publish").size(), now());
    }
    // The kill is a cut too: an answer that was due after it never reached the program.
    cuts.push_back(now());
    for (const auto& [event, moment] : sent) ledger.Sent(event, now() - moment);
    ledger.Read(run, arrivals, cuts);
    CopyAsKilled(folder / "data", folder / "killed");
  };
  for (int kill = 0; kill < kKills && !HasFailure(); ++kill) {
    play(std::uniform_int_distribution(1, 150)(random), false);
    // What the run wrote after the copy, while it was being taken down, is thrown away here; the
    // next run sees the state at the kill.
    std::filesystem::remove_all(folder / "data");
    std::filesystem::rename(folder / "killed", folder / "data");
  }
  // A last run without cuts or a kill in between, so that all that was stored can still arrive
  // before the losses are counted.
  play(0, true);
  EXPECT_LE(ledger.OldestLost(), 6) << ledger.CountLost();
  EXPECT_GT(ledger.CountLost(), 0u);  // those of the last moments, or no kill was one
  // Checks that the test did enough: 50 runs of 75.5 frames on average with a chance of 0.2 in
  // each make about 755 events.
  EXPECT_GT(number, 500);
}

}  // namespace
}  // namespace vantor
