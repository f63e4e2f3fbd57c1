/*
 * Checks the plug-in table through its public calls: when replies arrive, how failures come
 * through, and what the program measures of itself. Each test has its own TestApp, and replaces
 * methods with Set to script a reply.
 */
#include "backend/platform/Plugins.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Testing.h"

namespace vantor {

namespace {

constexpr const char* kClass = "vantor.plugins.StoreLocation";

TEST(PluginsTest, AnswersComeOnceEarlyOrLateOrNever) {
  engine::TestApp test;
  Plugins& plugins = Plugins::Current();
  const double start = test.app.Clock().RealTime();

  plugins.Set(kClass, "Get", [](const std::string& argument) { return PluginReply{argument + "!"}; });
  EXPECT_EQ(test.Await(plugins.Ask(kClass, "Get", "FR")).text, "FR!");
  EXPECT_LT(test.app.Clock().RealTime() - start, 0.1);

  // A delay of 1.5 seconds stays below the patience of 2, so the reply comes through, and its
  // error flag is data, not an exception.
  plugins.Set(kClass, "Get", [](const std::string&) { return PluginReply{"no store", true, 1.5}; });
  const PluginReply late = test.Await(plugins.Ask(kClass, "Get"));
  EXPECT_TRUE(late.isError);
  EXPECT_EQ(late.text, "no store");
  EXPECT_GT(test.app.Clock().RealTime() - start, 1.4);

  plugins.Set(kClass, "Get", [](const std::string&) { return PluginReply{.isSilent = true}; });
  EXPECT_THROW(test.Await(plugins.Ask(kClass, "Get")), engine::TimeoutError);
  // The wait gives up after 2 seconds, one before this reply is due.
  plugins.Set(kClass, "Get", [](const std::string&) { return PluginReply{.text = "too late", .delay = 3}; });
  EXPECT_THROW(test.Await(plugins.Ask(kClass, "Get")), engine::TimeoutError);
  // Keeps the app running until the late reply arrives, when its caller has already gone.
  test.Seconds(2);
}

TEST(PluginsTest, CallsFailWhenThePluginIsMissingOrThrows) {
  engine::TestApp test;
  Plugins& plugins = Plugins::Current();
  EXPECT_THROW(test.Await(plugins.Ask(kClass, "Missing")), PluginError);
  EXPECT_THROW(plugins.Call("vantor.plugins.Missing", "Get"), PluginError);
  // Here the method exists and throws by itself, and the error reaches the caller unchanged.
  plugins.Set(kClass, "Get", [](const std::string&) -> PluginReply { throw PluginError("no context"); });
  EXPECT_THROW(test.Await(plugins.Ask(kClass, "Get")), PluginError);
  EXPECT_EQ(plugins.Call("vantor.plugins.AppChecker", "IsApplicationInstalled", "some.app"), "false");
}

TEST(PluginsTest, TheProgramMeasuresItself) {
  engine::TestApp test;
  constexpr const char* kPerformance = "com.zelkor.performancechecker.PerformanceUsageBridge";
  // Makes sure the plug-ins exist, and with them the start of the CPU measure, before the work
  // below.
  Plugins::Current();
  // The volatile counter keeps the loop from being optimised away.
  for (volatile int i = 0; i < 30'000'000; i = i + 1) {
  }
  EXPECT_GT(std::stod(Plugins::Current().Call(kPerformance, "getConsumedRAM")), 10);
  const double load = std::stod(Plugins::Current().Call(kPerformance, "getCPUPercentage"));
  EXPECT_GT(load, 0);
  // Leaves a little room above 100, as the two clocks aren't read at the same instant.
  EXPECT_LE(load, 101);
}

}  // namespace

}  // namespace vantor
