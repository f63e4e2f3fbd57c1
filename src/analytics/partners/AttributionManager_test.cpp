/*
 * Checks which value the system is told for given ad and purchase revenue, and what is stored and
 * reported to analytics afterwards. Game stands in for the device: it sets the platform, a plugin
 * that notes requests in told, and the settings document, then starts the services. Earn sends
 * revenue, lets time pass and returns what reached the plugin. The plugin replies with the current
 * answer, so a test can change the reply between two calls.
 */
#include "analytics/partners/AttributionManager.h"

#include <gtest/gtest.h>

#include "backend/platform/Plugins.h"
#include "configuration/remote/Testing.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/Format.h"
#include "engine/system/Device.h"
#include "framework/analytics/AnalyticsObject.h"
#include "session/tracker/Testing.h"

namespace vantor {
namespace {

// A device whose system wants to know what players bring, or another one.
struct Game {
  // Platform, plugin and document are in place before the manager is served, because a value can
  // already be told during the start: the second test finds "1|1|False;" there.
  explicit Game(const std::string& settings = "{}", const std::string& platform = "iOS") {
    engine::Device::Current().platform = platform;
    Plugins::Current().Set(iOSAttribution::kPlugin, "setConversionValue", [this](const std::string& request) {
      told += request + ";";
      return PluginReply{.text = answer};
    });
    ServeSession(test);
    ServeDocument(test, settings);
    analytics = Serve<AnalyticsService>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
    manager = Serve<AttributionManager>(test);
    test.Seconds(0.2);
  }
  std::string Earn(double ads, float purchases) {
    // Drops what the start or an earlier call told, so that the result belongs to this revenue
    // alone.
    told.clear();
    if (ads > 0) analytics->SendAdEvent("ad_paid", {.revenue = ads, .currency = "USD"});
    if (purchases > 0) analytics->SendIapEvent({.iapLtv = purchases});
    test.Seconds(0.2);
    return told;
  }

  // Declared before test and so destroyed after it, as the plugin's lambda refers to both.
  std::string told, answer = "True|";
  engine::TestApp test;
  engine::Ref<AnalyticsService> analytics;
  engine::Ref<AttributionManager> manager;
};

// The limits rise from 0 by 0.5, so 61 of them end at 30.
std::string LtvBins(int count) {
  std::string bins;
  for (int i = 0; i < count; ++i) bins += (i > 0 ? ", " : "") + engine::Format("{0}", 0.5 * i);
  return R"({"conversion_value": {"method_chosen": "ltv_bins", "ltv_bins_parameters": {"version": 3, "bins": [)" +
         bins + "]}}}";
}

TEST(AttributionTest, WhatPlayersBringBecomesAValueThatGrows) {
  struct Case {
    std::string settings;
    double ads;
    float purchases;
    std::string told;
  };
  // By default 0.025 has reached the limits 0, 0.015 and 0.02, and 3 + 1 gives 4. A purchase of
  // 4.99 counts as 3.493, reaches 0 and 3, and gives 16 * 2 = 32. With 61 limits for the sum, 1
  // has reached 0, 0.5 and 1, and 3 + 2 gives 5.
  const Case cases[] = {
      {"{}", 0.025, 0, "4|2|False;"},
      {"{}", 0.5, 0, "13|2|False;"},
      {"{}", 0, 4.99f, "32|3|False;"},
      {LtvBins(61), 1, 0, "5|2|False;"},
      {LtvBins(61), 1.2, 0, "5|3|False;"},
      {LtvBins(61), 1000, 0, "63|3|False;"},
      {LtvBins(60), 0.025, 0, "4|2|False;"},  // as if by ads and purchases
      {R"({"conversion_value": {"method_chosen": "other"}})", 1, 0, ""},
  };
  for (const Case& each : cases) {
    Game game(each.settings);
    EXPECT_EQ(game.Earn(each.ads, each.purchases), each.told) << each.settings;
  }
}

TEST(AttributionTest, TheAcceptedValueIsStoredAndToldToAnalytics) {
  Game game;
  EXPECT_EQ(game.told, "1|1|False;");
  std::string events;
  game.analytics->OnEvent.Add([&](const engine::Ptr<UserEvent>& event) {
    events += event->Key();
    for (const auto& [key, value] : event->Parameters()) {
      if (key == "occurence") break;
      events += " " + key + "=" + value;
    }
    events += ";";
  });
  game.Earn(0.5, 0);
  EXPECT_EQ(std::exchange(events, ""),
            "conversion_value_try_update conversion_value=13 coarse_conversion_value=2;"
            "conversion_value_update conversion_value=13 formula=ad_iap_bins version=-1 coarse=Medium;");
  EXPECT_EQ(GetService<DataCacheLocal>()->GetInt(AttributionManager::CONVERSION_VALUE_CACHE_KEY), 13);

  // What follows the first bar is the error, with any further bars kept in it. The accepted value
  // stays at 13.
  game.answer = "False|no|network";
  // 2 * 0.7 = 1.4 reaches one purchase limit, which gives 16; with the 13 that the ads left in the
  // lower bits that makes 29.
  EXPECT_EQ(game.Earn(0, 2), "29|3|False;");
  EXPECT_EQ(events,
            "conversion_value_try_update conversion_value=29 coarse_conversion_value=3;"
            "conversion_value_update_failed error=no|network conversion_value=29 coarse_conversion_value=3;");
  EXPECT_TRUE(game.test.Logged("Conversion value error: no|network"));
  EXPECT_EQ(game.manager->GetConversionValue(), 13);
  game.answer = "True|";
  game.manager->TriggerConversionValue(0, 0);  // nothing is told that isn't more
  // 30 is above all three purchase limits, so the value is 16 * 3 = 48, more than the 13 held so
  // far.
  game.manager->TriggerConversionValue(0, 30);
  game.test.Seconds(0.2);
  EXPECT_EQ(game.manager->GetConversionValue(), 48);
}

TEST(AttributionTest, OtherDevicesAreNeverTold) {
  Game game("{}", "Android");
  EXPECT_EQ(game.Earn(5, 5), "");
  std::string value;
  game.analytics->OnEvent.Add([&](const engine::Ptr<UserEvent>& event) {
    for (const auto& parameter : event->Parameters())
      value += parameter.key == "conversion_value" ? parameter.value : "";
  });
  game.analytics->SendEvent("anything");
  EXPECT_EQ(value, "-1");
}

}  // namespace
}  // namespace vantor
