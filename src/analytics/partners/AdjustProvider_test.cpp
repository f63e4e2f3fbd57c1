/*
 * Runs the provider and the linker of player ids against a recorded SDK, and compares as lines of
 * text what the SDK was told. A test builds a Game on a folder, starts the provider, sends events
 * through the analytics service and lets time pass, since calls to the SDK wait for an update of
 * the main thread. The order of Take and Seconds therefore decides which lines an expectation
 * sees.
 */
#include "analytics/partners/AdjustProvider.h"

#include <gtest/gtest.h>

#include "analytics/partners/AdjustAnalyticsConfig.h"
#include "analytics/partners/AdjustUserIdLinker.h"
#include "analytics/partners/Testing.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/SharedDataService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/online/LinkFormatterService.h"
#include "core/async/MainThreadExecutor.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "session/tracker/Testing.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

// The members are built in their order before the constructor's body runs, so the app comes first
// and the recorded SDK is in place before the provider is made.
struct Game {
  explicit Game(const std::filesystem::path& folder) {
    engine::Application::Current().SetDataFolder(folder);
    engine::Device::Current().SetUniqueId("unique");
    ServeSession(test);
    analytics = Serve<AnalyticsService>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    Serve<LinkFormatterService>(test);
    Serve<SharedDataService>(test);
    Serve<DeviceIdService>(test)->SetDeviceIdentifier("device");
    config = AdjustAnalyticsConfig::Instance();
    config->AdjustAppTokenAndroid = "app";
    config->AdjustIAPEventTokenAndroid = "iap";
    provider = engine::New<AdjustProvider>();
  }
  // Status and details in one string: a start without complaints gives "SUCCESS: " with nothing
  // after it.
  std::string Start() {
    const ServiceInitializationResponse response = test.Await(provider->AsyncInit());
    return std::string(engine::EnumText(response.status)) + ": " + response.details;
  }

  engine::TestApp test;
  engine::Ptr<RecordedAdjust> sdk = UseSdk<IAdjustSdk, RecordedAdjust>();
  engine::Ref<AnalyticsService> analytics;
  engine::Ptr<AdjustAnalyticsConfig> config;
  engine::Ptr<AdjustProvider> provider;
};

TEST(AdjustTest, ThePartnerHearsOfRevenueOnceHeRuns) {
  const engine::TestFolder folder;
  Game game(folder);
  EXPECT_EQ(game.Start(), "SUCCESS: ");
  const IapRevenue purchase = {.transactionId = "t1",
                               .orderId = "o1",
                               .funnelId = "f1",
                               .productId = "stamps",
                               .unitPrice = 1.5,
                               .quantity = 2,
                               .currency = "EUR",
                               .revenueMultiplierAdjustFirebase = 0.5f};
  game.analytics->SendIapEvent(purchase);
  IapRevenue told = purchase;
  told.transactionId = told.orderId = "";
  told.s2sAdjustRevenue = true;
  game.analytics->SendIapEvent(told);
  game.analytics->SendAdEvent("ad_paid", {"mediation", 0.01, "USD", "net", "unit", "revive"});
  game.analytics->SendConversionEvent("c1", "played_15min");
  // No time has passed, so the events still wait for the start, while the ids have gone ahead of
  // it. The five parts are user, device, unique, login and native login id, and an empty one keeps
  // its bar.
  EXPECT_EQ(game.sdk->Take(), Texts({"global user_id_concat=|device|unique||"}));
  game.test.Seconds(1);
  // The unit price is 1.5 times the multiplier 0.5, so 0.75, and two pieces make 1.5 EUR. The
  // purchase with s2sAdjustRevenue goes without revenue, seen as -1 and no currency, and its empty
  // ids leave out their parameters.
  EXPECT_EQ(game.sdk->Take(),
            Texts({"start app",
                   "event iap t1 iap_transaction_id=t1 order_id=o1 funnel_id=f1 product_id=stamps quantity=2 "
                   "unit_price=0.75 1.5 EUR",
                   "event iap  funnel_id=f1 product_id=stamps quantity=2 unit_price=0.75 -1 ",
                   "ad applovin_max_sdk 0.01 USD net unit revive", "event c1  -1 "}));
  EXPECT_TRUE(game.sdk->config.isProduction && game.sdk->config.sendsInBackground);
  // usesSkAdNetwork is true by default, so this holds only if the provider turns it off.
  EXPECT_FALSE(game.sdk->config.usesSkAdNetwork || game.sdk->config.allowsSuppressedLog);

  std::string adid;
  // Values are appended, so an adid set twice on one event would show as adid-1adid-1.
  game.analytics->OnEvent.Add([&](const engine::Ptr<UserEvent>& event) {
    for (const auto& [key, value] : event->Parameters()) adid += key == "adid" ? value : "";
  });
  game.analytics->SendEvent("anything");
  EXPECT_EQ(adid, "adid-1");

  // A second start finds it running, and hears each thing once.
  game.provider->ResetService();
  EXPECT_EQ(game.Start(), "SUCCESS: ");
  game.analytics->SendConversionEvent("c2", "played_60min");
  game.test.Seconds(1);
  EXPECT_EQ(game.sdk->Take(), Texts({"event c2  -1 "}));
}

// Without the token for purchases the start succeeds and says so; without the app token or the SDK
// it fails.
TEST(AdjustTest, WhatIsMissingIsSaid) {
  const engine::TestFolder folder;
  Game game(folder);
  game.config->AdjustIAPEventTokenAndroid = "";
  EXPECT_EQ(game.Start(),
            "SUCCESS: Adjust IAPEventToken is missing! Adjust will not be able to track your IAP events!");
  game.config->AdjustAppTokenAndroid = "";
  EXPECT_EQ(game.Start(), "FAILURE: AppToken is missing!");
  game.config->AdjustAppTokenAndroid = "app";
  PartnerSdk<IAdjustSdk>::Use(nullptr);
  EXPECT_EQ(game.Start(), "FAILURE: This program comes without the SDK.");
}

TEST(AdjustTest, AnSdkThatNeverRunsHoldsNobodyUp) {
  const engine::TestFolder folder;
  Game game(folder);
  // The SDK takes the start but doesn't report itself enabled, so the wrapper keeps polling while
  // AsyncInit ends all the same.
  game.sdk->startsAtOnce = false;
  EXPECT_EQ(game.Start(), "SUCCESS: ");
  EXPECT_EQ(game.test.Await(game.provider->GetGpsAdidWithTimeout(500)), "");
  EXPECT_TRUE(game.test.Logged("Fetching the GPS Adid timed out"));
  game.provider->ResetService();
  // The mark of the first start outlives the reset, and as the SDK was never seen running the mark
  // isn't cleared: no second start follows.
  game.Start();
  game.test.Seconds(1);
  EXPECT_EQ(game.sdk->Take(), Texts({"global user_id_concat=|device|unique||", "start app"}));  // once
  // The wrapper asks every 0.25 seconds, so it notices this within the 500 milliseconds.
  game.sdk->isEnabled = true;
  EXPECT_EQ(game.test.Await(game.provider->GetGpsAdidWithTimeout(500)), "google-1");
}

TEST(AdjustTest, ARestartStartsAnSdkThatDoesntRun) {
  const engine::TestFolder folder;
  Game game(folder);
  const auto restart = [&] {
    game.provider->ResetService();
    Serve<MainThreadExecutor>(game.test)->ResetService();
    game.Start();
    game.analytics->SendConversionEvent("c1", "played_15min");
    game.test.Seconds(1);
  };
  game.Start();
  game.sdk->Take();
  restart();  // before the first start came to it
  // A start is marked only in the action that makes it, so the dropped one left no mark and the
  // SDK is started now.
  EXPECT_EQ(game.sdk->Take(), Texts({"start app", "event c1  -1 "}));
  // The last restart saw it running, so an answer of not enabled now clears the mark and it is
  // started again.
  game.sdk->isEnabled = false;  // it has ended
  restart();
  EXPECT_EQ(game.sdk->Take(), Texts({"start app", "event c1  -1 "}));
}

// As when the login brings another one while the game starts.
TEST(AdjustTest, ThePartnerKnowsThePlayerWhoBeginsAnew) {
  const engine::TestFolder folder;
  Game game(folder);
  game.Start();
  game.provider->SetupUserId("u2", "device", "a2", "").Forget();
  Serve<MainThreadExecutor>(game.test)->ResetService();
  // The same ids once more: the call dropped by the reset mustn't count as told, or the partner
  // would keep the old ids.
  game.test.Await(game.provider->SetupUserId("u2", "device", "a2", ""));
  EXPECT_EQ(game.sdk->Take().back(), "global user_id_concat=u2|device|unique|a2|");
}

TEST(AdjustTest, WhoAsksForTheDeferredLinkHearsIt) {
  const engine::TestFolder folder;
  Game game(folder);
  game.Start();
  game.test.Seconds(1);
  std::string early, late;
  game.provider->AddOnDeferredDeeplink([&](const std::string& link) { early += link + ";"; });
  game.sdk->config.onDeferredDeeplink("game://gift");
  game.test.Frames(2);
  game.provider->AddOnDeferredDeeplink([&](const std::string& link) { late += link + ";"; });
  EXPECT_EQ(early, "game://gift;");
  // No frame has passed since the second listener was added, so it was called on being added. The
  // semicolons would show a link heard twice.
  EXPECT_EQ(late, "game://gift;");
}

TEST(AdjustTest, TheNextLaunchKnowsThePlayerAtOnce) {
  const engine::TestFolder folder;
  {
    Game game(folder);
    // The login gives no native id in this launch, and the linker doesn't overwrite a stored id
    // with an empty one, so this one lasts until the next launch.
    Serve<DataCacheLocal>(game.test)->SetStringInFile(AdjustStaticKeys::NATIVE_LOGIN_ID_KEY, "earlier");
    game.test.Await(Serve<AdjustProvider>(game.test)->AsyncInit());
    Serve<ZelLogin>(game.test);
    Serve<AnalyticsUserIdService>(game.test)->SetUserId("user");
    const auto response = game.test.Await(engine::New<AdjustUserIdLinker>()->AsyncInit());
    EXPECT_EQ(response.status, ServiceStatus::SUCCESS);
    EXPECT_EQ(response.details, "Third party Login Id not found.");
    EXPECT_EQ(Serve<AdjustProvider>(game.test)->UserIdConcat(), "user|device|unique|device|");
    game.test.app.Quit();
  }
  Game game(folder);
  game.Start();
  // No linker runs in this launch: the provider has put the text together from the stored ids, the
  // last part included.
  EXPECT_EQ(game.provider->UserIdConcat(), "user|device|unique|device|earlier");
}

}  // namespace
}  // namespace vantor
