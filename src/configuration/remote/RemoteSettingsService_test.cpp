/*
 * Starts the service again and again against a scripted server, with the store of one start
 * carried over to the next, and tells by a price which document won. The fixture publishes a
 * segmentation file, a baseline and a test document; the tests then change, delay or stop the
 * answers between starts. They cover the fallbacks, the life of an A/B pick, returning users, bad
 * addresses and the records of readers.
 */
#include "configuration/remote/RemoteSettingsService.h"

#include <gtest/gtest.h>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/clients/OverridableRemoteSettingsAsset.h"
#include "backend/clock/OnlineDateService.h"
#include "backend/online/GeoLocationService.h"
#include "backend/online/IpAddressService.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/Testing.h"
#include "configuration/remote/RemoteSettingsConfig.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "player/store/DataCache.h"

namespace vantor {
namespace {

using engine::ScriptedServer;

// The price shows the origin: 1 is this default, 2 the shipped data, 3 the baseline and 4 the A/B
// group. A 1 would mean that no document was read.
struct Shop {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Shop>().Field("price", &Shop::price).Field("title", &Shop::title);
  }
  int price = 1;
  std::string title = "Shop";
};
struct Settings {
  static void Describe(engine::TypeBuilder& type) { type.Class<Settings>().Field("shop", &Settings::shop); }
  Shop shop;
};

struct RemoteSettingsServiceTest : testing::Test {
  RemoteSettingsServiceTest() {
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ConnectTo(server);
    RemoteSettingsConfig::Instance()->baseUrl = server.Address("settings/");
    RemoteSettingsConfig::Instance()->defaultBaselineData = SettingsDocument::Parse(R"({"shop": {"price": 2}})");
  }

  // Starts the game anew with what the last start left on the disk, and answers a price of the settings.
  int Start() {
    // The first start of a test has no former store.
    if (store) store->ResetService();
    ServicesManager::Instance().ResetServicesRegistry();
    // Segment::GetCurrent keeps its answer for as long as a game runs. A new start has to work it
    // out again, or a returning user would still count as new.
    engine::SceneWorld::Current().BeginAnew();
    Serve<MainThreadExecutor>(test);
    store = Serve<DataCacheLocal>(test);
    Serve<DataCache>(test);
    analytics = Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    Serve<OnlineCheckerService>(test);
    Serve<OnlineDateService>(test);
    Serve<IpAddressService>(test);
    Serve<GeoLocationService>(test);
    // Comes last, because its start binds the services above.
    settings = Serve<RemoteSettingsService>(test);
    return Price();
  }
  int Price() const { return settings->GetConfig<Settings>().shop.price; }
  const ServiceInitStats& Stats() const {
    return ServicesManager::Instance().FindWrapper(engine::TypeInfoOf<RemoteSettingsService>())->Stats();
  }
  const std::string& Details() const { return Stats().response.details; }

  // Fits the default environment and platform of Segment. No countries are listed and the list
  // isn't a whitelist, so every country passes, and there are no version bounds.
  static std::string Everybody(const std::string& more) {
    return R"({"segmentFilter": {"environments": ["prod"], "platforms": ["android"]}, )" + more + "}";
  }
  std::string Document(const std::string& name) const {
    return R"("url": ")" + server.Address("settings/" + name) + "\"";
  }
  // The tests are the inner part of a JSON array, joined by commas; without them the array is
  // empty but present. The plain http address of zel_login is there to be refused.
  void Publish(const std::string& tests = "") {
    server.SetFile(segmentation, R"({"baselines": [)" + Everybody(R"("baselineId": "main", )" + Document("main.json")) +
                                     R"(], "abTests": [)" + tests + "]}");
    server.SetFile("settings/main.json", R"({"shop": {"price": 3}, "module_urls": {"data_cache": "https://saves.test/",
                                    "zel_login": "http://login.test"}})");
    server.SetFile("settings/test.json", R"({"shop": {"price": 4}})");
  }

  engine::TestApp test;
  ScriptedServer server;
  const std::string segmentation = "settings/" + ApplicationIdStatic::EntityId() + "/segmentation-prod.json";
  engine::Ref<DataCacheLocal> store;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<RemoteSettingsService> settings;
};

TEST_F(RemoteSettingsServiceTest, EveryStartEndsWithTheBestDocument) {
  server.Stop();
  EXPECT_EQ(Start(), 2);
  // Both steps leave their codes: the controller finds no segmentation file, then the service
  // finds no document.
  EXPECT_EQ(Details(), "NO_CONNECTION_AND_NO_CACHE;MISSING_SEGMENTATION_FILE;REMOTE_OR_CACHED_IS_EMPTY");

  server.Start();
  Publish();
  EXPECT_EQ(Start(), 3);
  EXPECT_EQ(Details(), "SEGMENTATION_FILE_MODIFIED;CONFIG_FILE_MODIFIED");
  // The codes of a first download end the start before the addresses are stored.
  EXPECT_FALSE(store->HasDataKey(ModuleUrls::kStoredKey));

  EXPECT_EQ(Start(), 3);  // nothing has changed
  // The two codes for unchanged files count as nothing new, so the details are empty and the
  // addresses get stored this time.
  EXPECT_EQ(Details(), "");
  const auto urls = store->GetObject<ModuleUrls>(ModuleUrls::kStoredKey);
  EXPECT_EQ(urls->data_cache, "https://saves.test/");
  EXPECT_EQ(urls->zel_login, "");
  EXPECT_TRUE(test.Logged("http://login.test", engine::LogKind::Error));

  // An answer that comes too late, one that isn't JSON and one that is cut off. Both files get the
  // same one, so both have to come from the cache, and the start may not wait for the delay of 9.
  for (const ScriptedServer::Answer& answer :
       {ScriptedServer::Answer{.body = "{}", .delay = 9}, {.body = "<html>"}, {.body = R"({"baselines": [)"}}) {
    server.On(segmentation, answer);
    server.On("settings/main.json", answer);
    EXPECT_EQ(Start(), 3);
    EXPECT_LT(Stats().Duration(), 4.5);
  }
  server.Stop();
  EXPECT_EQ(Start(), 3);
  // One code for each file. Unlike at the first start, both have a cached copy now.
  EXPECT_EQ(Details(), "NO_CONNECTION;NO_CONNECTION");
}

TEST_F(RemoteSettingsServiceTest, AnAbGroupLastsAsLongAsItsTest) {
  // With a rate of 100 and a single group, the outcome doesn't hang on the random numbers.
  const auto abTest = [this](const std::string& id, const std::string& status) {
    return Everybody(R"("abTestId": ")" + id + R"(", "affectedPopulationRate": 100, "status": ")" + status +
                     R"(", "groups": [{"groupId": "g", "weight": 1, )" + Document("test.json") + "}]");
  };
  Publish(abTest("prices", "live"));
  EXPECT_EQ(Start(), 4);
  // The remembered pick still fits its filter, so it is returned before any draw.
  Publish(abTest("other", "live") + "," + abTest("prices", "live"));  // of which the first is never offered
  EXPECT_EQ(Start(), 4);
  UserEvent event("shop", 1, {});
  analytics->NormalizeEvent(event);
  EXPECT_NE(event.GetParametersString().find("prices/g"), std::string::npos) << event.GetParametersString();

  // The pick passes IsAbStillValid, but no live group is found for it, so it becomes past and the
  // baseline takes over.
  Publish(abTest("prices", "stopped"));
  EXPECT_EQ(Start(), 3);
  // The history still contains "prices", and a draw skips each test that is in there.
  Publish(abTest("prices", "live"));
  EXPECT_EQ(Start(), 3);
}

// Whoever keeps the program open comes back, too.
TEST_F(RemoteSettingsServiceTest, WhoComesBackIsNoNewUser) {
  // Even with no test to join, this start stores a pick history. That key is what makes the next
  // start one of a known user.
  Publish();
  EXPECT_EQ(Start(), 3);
  Publish(Everybody(R"("abTestId": "welcome", "affectedPopulationRate": 100, "onlyNewUsers": true,
                    "groups": [{"groupId": "g", "weight": 1, )" +
                    Document("test.json") + "}]"));
  EXPECT_EQ(Start(), 3);
}

TEST_F(RemoteSettingsServiceTest, AnInvalidAddressIsAFailedDownload) {
  // The address has no scheme or host, so the segmentation file is read but its settings file
  // can't be fetched.
  server.SetFile(segmentation, R"({"baselines": [)" + Everybody(R"("baselineId": "main", "url": "main.json")") + "]}");
  EXPECT_EQ(Start(), 2);
  EXPECT_TRUE(Details().ends_with(";MISSING_CONFIG_FILE;REMOTE_OR_CACHED_IS_EMPTY")) << Details();
}

TEST_F(RemoteSettingsServiceTest, ReadersHaveRecordsOfTheirOwn) {
  Publish();
  Start();
  Settings mine{.shop = {.price = 9, .title = "Mine"}};
  settings->GetConfigOverwrite(mine);
  EXPECT_EQ(mine.shop.price, 3);
  // The document names no title, so the record keeps its own. GetConfig begins with a new record
  // instead and gives the default.
  EXPECT_EQ(mine.shop.title, "Mine");
  EXPECT_EQ(settings->GetConfig<Settings>().shop.title, "Shop");

  server.SetFile("settings/main.json", R"({"shop": {"price": 5}})");
  // No new start: the same service answers with the new document at the next read.
  test.Await(settings->ForceRefresh());
  EXPECT_EQ(Price(), 5);
}

}  // namespace
}  // namespace vantor
