/*
 * Runs the partner services against SDKs that record their calls, and compares the recorded lines
 * in order. The fixture serves the session, analytics and consent; a test then puts its recorder
 * in place with UseSdk before it serves the service that is to call it. After that it sends
 * events, changes the consent or plays the SDK's late answer, and looks at what arrived.
 */
#include <gtest/gtest.h>

#include "analytics/consent/ConsentStorage.h"
#include "analytics/partners/CrashlyticsService.h"
#include "analytics/partners/FirebaseInitializerService.h"
#include "analytics/partners/FirebaseProvider.h"
#include "analytics/partners/GameAnalyticsProvider.h"
#include "analytics/partners/Testing.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/LogConsole.h"
#include "framework/analytics/AnalyticsObject.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "session/tracker/Testing.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

// The multiplier makes the price for Firebase 4.99 * 0.5 = 2.495, and two pieces give the value
// 4.99 again. GameAnalytics is expected to get 9, the whole part of 2 * 4.99 = 9.98.
const IapRevenue kPurchase = {.transactionId = "t1",
                              .productId = "stamps",
                              .source = "shop",
                              .unitPrice = 4.99,
                              .quantity = 2,
                              .currency = "EUR",
                              .revenueMultiplierAdjustFirebase = 0.5f};

class ProvidersTest : public testing::Test {
 protected:
  ProvidersTest() {
    ServeSession(test);
    analytics = Serve<AnalyticsService>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    consent = Serve<ConsentStorage>(test);
  }

  // Declared before the references, so it is destroyed after them.
  engine::TestApp test;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<ConsentStorage> consent;
};

TEST_F(ProvidersTest, MobileAnalyticsHearsWhatWasSentBeforeItCould) {
  const auto sdk = UseSdk<IFirebaseSdk, RecordedFirebase>();
  // With an empty status the recorder only keeps the callback, so the SDK seems to be still busy
  // with its check.
  sdk->status = "";
  const double begin = test.app.Clock().RealTime();
  Serve<FirebaseInitializerService>(test);
  // The start doesn't wait for the answer without end: after about a second on the application's
  // clock it goes on.
  EXPECT_NEAR(test.app.Clock().RealTime() - begin, 1, 0.1);
  Serve<FirebaseProvider>(test);
  analytics->SendIapEvent(kPurchase);
  analytics->SendAdEvent("ad_paid", {"mediation", 0.25, "USD", "net", "unit", "revive"});
  EXPECT_EQ(sdk->Take(), Texts());
  sdk->answer(IFirebaseSdk::kAvailable);
  // A second, contrary answer must change nothing: the events that were held back still go out,
  // and so does the conversion event below.
  sdk->answer("Broken");
  EXPECT_EQ(sdk->Take(),
            Texts({"collection True", "consent True True",
                   "purchase quantity=2 price=2.495 value=4.99 currency=EUR item_id=stamps transaction_id=t1",
                   "ad_impression ad_platform=mediation ad_source=net ad_unit_name=unit ad_format=revive "
                   "currency=USD value=0.25 value=0.25",
                   "custom_ad_impression ad_platform=mediation ad_source=net ad_unit_name=unit "
                   "ad_format=revive currency=USD value=0.25 value=0.25"}));

  analytics->SendConversionEvent("token", "RV seen!5", {{"a", "b"}});
  EXPECT_TRUE(sdk->Take().at(0).starts_with("RV_seen_5 value=1 a=b "));
}

TEST_F(ProvidersTest, MobileAnalyticsGetsNamesAndParametersThatItTakes) {
  // Other characters than letters, digits and underscores become underscores, a leading digit gets
  // "event_" before it, and a letter such as é stays.
  for (const auto& [name, clean] :
       {std::pair("open menu!", "open_menu_"), {"2nd", "event_2nd"}, {"é x", "é_x"}, {"fine_1", "fine_1"}}) {
    EXPECT_EQ(FirebaseProvider::CleanEventName(name), clean);
  }
  ParametersList parameters;
  // The number given beside the list becomes a parameter of its own, so even an empty list yields
  // one.
  EXPECT_EQ(FirebaseProvider::ConvertIntoFirebaseParameters(parameters, 1).size(), 1u);
  for (int i = 0; i < 30; ++i) AddParameter(parameters, "p" + std::to_string(i), i);
  const auto converted = FirebaseProvider::ConvertIntoFirebaseParameters(parameters, 1);
  EXPECT_EQ(converted.size(), 25u);
  // Of the 25 places one goes to the added value, which leaves 24 for the list: p0 to p23. The
  // other six are dropped.
  EXPECT_EQ(converted.back().name, "p23");
}

TEST_F(ProvidersTest, WhenMobileAnalyticsCantWorkEachEventIsAnError) {
  const auto sdk = UseSdk<IFirebaseSdk, RecordedFirebase>();
  sdk->status = "";
  Serve<FirebaseInitializerService>(test);
  Serve<FirebaseProvider>(test);
  sdk->answer("Broken");
  EXPECT_TRUE(test.Logged("Could not resolve all Firebase dependencies: Broken"));
  analytics->SendEvent("anything");
  EXPECT_TRUE(test.Logged("Failed to initialize Firebase because the status is 'FAILURE'"));
}

TEST_F(ProvidersTest, CrashReportsHaveTheExceptionsOfTheLogAndThePlayer) {
  UseSdk<IFirebaseSdk, RecordedFirebase>();
  const auto sdk = UseSdk<ICrashlyticsSdk, RecordedCrashlytics>();
  // Stored before the service starts, so the record shows the placeholder first and the real id
  // after it.
  GetService<DataCacheLocal>()->SetStringInFile(AnalyticsUserIdService::ANALYTICS_USER_ID, "user-1");
  Serve<FirebaseInitializerService>(test);
  const auto crashes = Serve<CrashlyticsService>(test);
  const std::string session = "sessionId=" + GetService<SessionTrackerService>()->SessionId();
  EXPECT_EQ(sdk->Take(), Texts({"user not_set", "user user-1", "sessionId=not_set", session, "fatal False"}));

  engine::LogError("only an error");
  engine::LogException(engine::Error("too bad"));
  const Texts reports = sdk->Take();
  // Two things were logged, but only the exception becomes a report.
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_NE(reports[0].find("too bad"), std::string::npos);

  consent->FromDictionary({{"third_party_analytics", 0}});
  EXPECT_EQ(sdk->Take(), Texts());
  // Once the mode is TcfV2, a 1 under the key below brings exactly one call, which turns
  // collection on.
  consent->SetConsentMode(ConsentModeType::TcfV2);
  consent->FromDictionary({{"cE0B0wy4Z", 1}});
  EXPECT_EQ(sdk->Take(), Texts({"collection True"}));
  // After the reset the service no longer listens to the log, so the same exception leaves no
  // trace.
  crashes->ResetService();
  engine::LogException(engine::Error("too bad"));
  EXPECT_EQ(sdk->Take(), Texts());
}

TEST_F(ProvidersTest, GameAnalyticsHearsAsMuchAsThePlayerAllows) {
  const auto sdk = UseSdk<IGameAnalyticsSdk, RecordedGameAnalytics>();
  const auto provider = Serve<GameAnalyticsProvider>(test);
  // The provider's calls wait for the next frame; without this the record would still be empty.
  test.Frames();
  EXPECT_EQ(sdk->Take(), Texts({"initialize", "submission False"}));
  consent->FromDictionary({{"third_party_analytics", 1}});
  analytics->SendEvent("open menu", 2.5f);
  analytics->SendIapEvent(kPurchase);
  EXPECT_EQ(sdk->Take(), Texts());  // before the next frame
  test.Frames();
  EXPECT_EQ(sdk->Take(), Texts({"submission True", "open_menu 2.5", "EUR 9 IAP stamps shop"}));
  analytics->SendEvent("");
  EXPECT_TRUE(test.Logged("UserEvent key is null or empty.", engine::LogKind::Exception));

  // A second start in the same application repeats the state of the consent but not "initialize",
  // which the SDK may get only once.
  provider->ResetService();
  test.Await(provider->AsyncInit());
  test.Frames();
  EXPECT_EQ(sdk->Take(), Texts({"submission True"}));
}

}  // namespace
}  // namespace vantor
