/*
 * Runs the location services against a scripted web server and checks what they know with and
 * without a network, after bad answers and after a restart. Program stands for one run: its
 * constructor prepares folder, content and server, and Start serves the services. Between the two
 * a test can change settings, plugin replies or stored data. Two runs over the same folder show
 * what survives a restart.
 */
#include "backend/online/GeoLocationService.h"

#include <gtest/gtest.h>

#include "backend/online/GeoLocationData.h"
#include "backend/online/IpAddressService.h"
#include "backend/online/OnlineCheckerService.h"
#include "backend/online/StoreLocationController.h"
#include "backend/online/Testing.h"
#include "backend/platform/Plugins.h"
#include "core/async/MainThreadExecutor.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

// One run of a program that knows its place.
struct Program {
  explicit Program(const std::filesystem::path& folder, bool isConnected = true) {
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ConnectTo(server);
    // A stopped server makes this a run without a network.
    if (!isConnected) server.Stop();
  }
  // The order follows the dependencies: the cache and the online checker come before the IP
  // address, and the location comes last because it needs them all.
  void Start() {
    Serve<MainThreadExecutor>(test);
    store = Serve<DataCacheLocal>(test);
    analytics = Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    checker = Serve<OnlineCheckerService>(test);
    ip = Serve<IpAddressService>(test);
    geo = Serve<GeoLocationService>(test);
  }
  std::string Property(std::string_view name) const {
    for (const auto& [key, value] : analytics->UserProperties()->Parameters()) {
      if (key == name) return value;
    }
    // A property that was never set reads as empty.
    return "";
  }

  engine::TestApp test;
  engine::ScriptedServer server;
  engine::Ref<DataCacheLocal> store;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<OnlineCheckerService> checker;
  engine::Ref<IpAddressService> ip;
  engine::Ref<GeoLocationService> geo;
};

struct GeoLocationServiceTest : testing::Test {
  // Shared by the runs of one test, while each test gets a fixture, and so a folder, of its own.
  const engine::TestFolder folder;
};

TEST_F(GeoLocationServiceTest, KnowsTheLastPlaceWithoutANetwork) {
  std::string address;
  {
    // The inner block ends this run before the next one begins over the same folder.
    Program run(folder);
    Plugins::Current().Set(AndroidStoreLocation::PACKAGE_NAME, "GetStoreLocation",
                           [](const std::string&) { return PluginReply{.text = "BE"}; });
    run.Start();
    address = run.ip->GetIpAddress();
    EXPECT_NE(address, IpAddressService::DEFAULT_IP_ADDRESS);
    EXPECT_EQ(run.ip->GetIpAddressSource(), IpAddressSource::SYNCED);
    // The location is asked for with the address that was just fetched, so the address service has
    // to finish first.
    EXPECT_EQ(run.server.Requests("json.gp").at(0).Parameter("ip"), address);
    EXPECT_EQ(run.geo->GetGeoLocationData()->CountryCode(), "NL");
    EXPECT_EQ(run.geo->GetGeoLocationDataSource(), GeoLocationDataSource::SYNCED);
    EXPECT_EQ(run.Property("country"), "Netherlands");
    EXPECT_EQ(run.Property("store_country_code"), "BE");
    // Writes the cache out, so that the second run finds the location and store country.
    run.store->Save();
  }
  Program run(folder, false);
  run.Start();
  EXPECT_EQ(run.ip->GetIpAddress(), address);
  EXPECT_EQ(run.ip->GetIpAddressSource(), IpAddressSource::CACHE);
  EXPECT_EQ(run.geo->GetGeoLocationData()->CountryCode(), "NL");
  // Offline, the stored record is used and the source stays CACHE, since the background fetch ends
  // at the online check.
  EXPECT_EQ(run.geo->GetGeoLocationDataSource(), GeoLocationDataSource::CACHE);
  EXPECT_EQ(run.Property("store_country_code"), "BE");

  run.server.Start();
  // The check finds the server again, and the change of status makes both services fetch, as
  // neither is synced yet.
  run.test.Await(run.checker->AsyncOnlineCheck());
  // Those fetches are started without a handle to wait on, so the test lets time pass instead.
  run.test.Seconds(1);
  EXPECT_EQ(run.ip->GetIpAddressSource(), IpAddressSource::SYNCED);
  EXPECT_EQ(run.geo->GetGeoLocationDataSource(), GeoLocationDataSource::SYNCED);
}

TEST_F(GeoLocationServiceTest, OnlyAnIpAddressIsOne) {
  Program run(folder);
  run.Start();
  const std::string before = run.ip->GetIpAddress();
  // Each body is paired with the address expected after it; a body that isn't an address leaves
  // the one before. The length 9 is given because the text holds a zero character, where a plain
  // literal would end: 7 characters of address, the zero and "&". Spaces and line ends around an
  // address are dropped.
  for (const auto& [body, address] : std::map<std::string, std::string>{{"", before},
                                                                        {"<html>", before},
                                                                        {"1.2.3.4&ip=5.6.7.8", before},
                                                                        {"1.2.3", before},
                                                                        {std::string("1.2.3.4\0&", 9), before},
                                                                        {" 1.2.3.4\n", "1.2.3.4"},
                                                                        {"2001:db8::1", "2001:db8::1"}}) {
    run.server.Once("ip", {.body = body});
    EXPECT_EQ(run.test.Await(run.ip->RefreshIpAddress()), address) << body;
    // Puts the first address back, so that each case starts from the same state whatever the order
    // of the map.
    run.server.Once("ip", {.body = before});
    run.test.Await(run.ip->RefreshIpAddress());
  }
}

TEST_F(GeoLocationServiceTest, StartsWithAnAddressThatIsNone) {
  Program run(folder);
  // Stored before Start, so that the address service finds it when it starts.
  Serve<DataCacheLocal>(run.test)->SetStringInFile("IpAddress", "1.2.3.4\n");  // as earlier versions did
  // Neither service can get an answer from such an address, yet both must still start with
  // success.
  LocationSettings::Instance()->ipAddressUrl = LocationSettings::Instance()->geoLocationUrl = "no address";
  run.Start();
  EXPECT_EQ(run.ip->GetIpAddress(), "1.2.3.4");
  EXPECT_EQ(ServicesManager::Instance().GetServiceStatus<IpAddressService>(), ServiceStatus::SUCCESS);
  EXPECT_EQ(ServicesManager::Instance().GetServiceStatus<GeoLocationService>(), ServiceStatus::SUCCESS);
}

TEST_F(GeoLocationServiceTest, AsksAgainForAnAnswerWithoutACountry) {
  Program run(folder);
  run.server.On("json.gp", {.body = R"({"geoplugin_city": "Ghent", "geoplugin_euVATrate": false})"});
  run.Start();
  // Nothing is cached, so the start waits for all four requests that one fetch may make.
  EXPECT_EQ(run.server.Requests("json.gp").size(), 4u);
  // Taken although it has no country, because the record before it had none either.
  EXPECT_EQ(run.geo->GetGeoLocationData()->City(), "Ghent");
  run.server.On("json.gp", {.body = "no JSON"});
  run.test.Await(run.geo->RefreshGeoLocation());
  // The record in use has no country, so even one full of unknowns would replace it. Ghent stays
  // only if an unreadable answer gives no record at all.
  EXPECT_EQ(run.geo->GetGeoLocationData()->City(), "Ghent");
}

TEST(GeoLocationDataTest, WithoutACountryItTakesAsMuchElse) {
  GeoLocationData france;
  france.geoplugin_countryCode = "FR";
  GeoLocationData other;
  EXPECT_FALSE(france.ShouldChangeFor(nullptr));
  // Only the country code differs, and losing it gives -2.
  EXPECT_FALSE(france.ShouldChangeFor(&other));
  other.geoplugin_continentCode = "EU";
  // The continent code adds 2, and the sum of 0 is enough.
  EXPECT_TRUE(france.ShouldChangeFor(&other));
  france.geoplugin_city = "Lyon";
  // The lost city brings the sum to -1.
  EXPECT_FALSE(france.ShouldChangeFor(&other));
  other.geoplugin_countryCode = "BE";
  // With a country in the newer record the votes no longer matter.
  EXPECT_TRUE(france.ShouldChangeFor(&other));
}

TEST_F(GeoLocationServiceTest, AFailedPluginChangesNoStoreCountry) {
  Program run(folder);
  // Only the cache is served, as the controller is tested without the service around it.
  run.store = Serve<DataCacheLocal>(run.test);
  const auto controller = engine::New<StoreLocationController>(run.store);
  // Sets the plugin's reply and then fetches, so each call below tries one kind of reply.
  const auto answer = [&](PluginReply reply) {
    Plugins::Current().Set(AndroidStoreLocation::PACKAGE_NAME, "GetStoreLocation",
                           [reply](const std::string&) { return reply; });
    return run.test.Await(controller->FetchStoreLocation());
  };
  EXPECT_EQ(answer({.isSilent = true}), "UNKNOWN");
  EXPECT_EQ(answer({.text = "no store", .isError = true}), "UNKNOWN");
  EXPECT_EQ(answer({.text = "NATIVE_ERROR"}), "UNKNOWN");
  EXPECT_EQ(answer({.text = ""}), "UNKNOWN");
  EXPECT_TRUE(run.test.Logged("no store", engine::LogKind::Error));
  // None of the four failures may reach the cache, where a later start would read it as a country.
  EXPECT_FALSE(run.store->HasDataKey(StoreLocationController::CACHED_STORE_LOCATION));
  EXPECT_EQ(answer({.text = "FR"}), "FR");
  EXPECT_EQ(run.store->GetString(StoreLocationController::CACHED_STORE_LOCATION), "FR");

  const engine::CancellationTokenSource late;
  late.Cancel();
  // A token that is already cancelled doesn't turn the known country into UNKNOWN.
  EXPECT_EQ(run.test.Await(controller->FetchStoreLocation(late.Token())), "FR");
  run.store->SetString(StoreLocationController::CACHED_STORE_LOCATION, "JAVA_ERROR");  // as earlier versions did
  // An error text found in the cache isn't taken for a country, even when no time is left to ask
  // the plugin.
  EXPECT_EQ(run.test.Await(controller->GetStoreLocation(late.Token())), "UNKNOWN");
}

}  // namespace
}  // namespace vantor
