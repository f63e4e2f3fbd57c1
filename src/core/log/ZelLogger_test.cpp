/*
 * Checks which log calls are written, in what form and under which emitter. Each test makes its
 * own TestApp, whose log collects the written lines, and then changes the shared settings that
 * Instance() gives before it logs. The later tests cover exceptions, another thread, the LOG macro
 * and the emitter read from a stack trace.
 */
#include "core/log/ZelLogger.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"

namespace vantor {

// Stands outside the unnamed namespace, which would otherwise show up in the function's name in a
// stack trace. The noinline attribute keeps a frame of its own for Show, since the emitter is read
// from that frame.
struct ShopView {
  [[gnu::noinline]] static void Show() { ZelLog::Error("no shop"); }
};

namespace {

using engine::LogKind;

TEST(ZelLoggerTest, SettingsFilterAndColour) {
  engine::TestApp test;
  ZelLoggerSettings& settings = ZelLoggerSettings::Instance();
  settings.AddLogEmitter({"Shop", LogSeverity::VERBOSE, {1, 0, 0, 1}});
  settings.AddLogEmitter({"Pale", LogSeverity::INFO, {1, 1, 1, 0.5f}});
  settings.AddLogEmitter({"Ads", LogSeverity::EXCEPTION});
  // With this value all severities pass the production level in the rows below, so that only an
  // emitter's own level can still drop a line.
  constexpr auto kAll = static_cast<ProdLogSeverityWithEmitterLevel>(-1);
  constexpr auto kErrors = ProdLogSeverityWithEmitterLevel::ERROR;
  struct Case {
    ProdLogSeverityWithEmitterLevel production;
    std::string emitter;
    LogSeverity severity;
    std::string text;  // none when dropped
    LogKind kind;
  };
  // The colour {1, 0, 0, 1} becomes #FF0000, and the alpha of 0.5 given to Pale leaves no trace in
  // its tag. Ads was added without a colour and gets no tag. It also drops an ERROR that the
  // production level would let through, because its own level is EXCEPTION.
  const Case cases[] = {
      {kErrors, "", LogSeverity::ERROR, "x", LogKind::Error},
      {kErrors, "", LogSeverity::WARNING, "", {}},
      {kAll, "", LogSeverity::WARNING, "x", LogKind::Warning},
      {kAll, "Other", LogSeverity::VERBOSE, "[Other] x", LogKind::Log},
      {kAll, "Shop", LogSeverity::DEBUG, "<color=#FF0000>[Shop] x</color>", LogKind::Log},
      {kAll, "Pale", LogSeverity::INFO, "<color=#FFFFFF>[Pale] x</color>", LogKind::Log},
      {kAll, "Pale", LogSeverity::VERBOSE, "", {}},
      {kErrors, "Ads", LogSeverity::ERROR, "", {}},
      {kErrors, "Ads", LogSeverity::EXCEPTION, "Error: [Ads] x", LogKind::Exception},
  };
  for (const Case& c : cases) {
    settings.productionOverrideLevel = c.production;
    // Without this the size check would count the lines of earlier cases too.
    test.log.clear();
    ZelLogger::LogWithSeverity(c.emitter, c.severity, "x");
    EXPECT_EQ(test.log.size(), c.text.empty() ? 0u : 1u) << c.emitter;
    // A failed EXPECT doesn't end the test, so this also guards the reads of the first line below.
    if (test.log.empty()) continue;
    EXPECT_EQ(test.log[0].text, c.text);
    EXPECT_EQ(test.log[0].kind, c.kind);
  }
  EXPECT_EQ(settings.GetEmitterSeverity("Ads"), LogSeverity::EXCEPTION);
  // An emitter without an entry; the last case has left the production level at ERROR.
  EXPECT_EQ(settings.GetEmitterSeverity("Other"), LogSeverity::ERROR);
  // Ads was added last, so only the sorting can bring it to the front.
  settings.OrderLogEmitterSettings();
  EXPECT_EQ(settings.EmitterSettings()[0].logEmitterId, "Ads");
  settings.enableLogs = false;
  test.log.clear();
  ZelLog::Error("x");
  EXPECT_TRUE(test.log.empty());
}

TEST(ZelLoggerTest, TakesItsSettingsFromContent) {
  engine::TestApp test;
  // Logging before the mount makes the logger work without its content first. The settings must
  // still be the mounted ones afterwards, and the count of 1 shows that the change logs nothing
  // itself.
  ZelLog::Error("early");  // with the defaults
  engine::Content::Current().Mount(engine::Content::ProjectFolder());
  EXPECT_EQ(ZelLoggerSettings::Instance().Id(), "ZelkorServices/DebugTools/ZelLogger");
  EXPECT_EQ(test.log.size(), 1u);
}

TEST(ZelLogTest, ExceptionsAreErrors) {
  engine::TestApp test;
  const auto error = std::make_exception_ptr(engine::InvalidOperationError("lost"));
  ZelLog::Exception(error);
  ZelLog::Exception("Ads", error);
  ASSERT_EQ(test.log.size(), 2u);
  // Without an emitter the stack trace follows the message on a new line; with one, only the
  // message is written.
  EXPECT_EQ(test.log[0].text, "lost\n" + engine::StackTraceOf(error));
  EXPECT_EQ(test.log[1].text, "[Ads] lost");
}

TEST(ZelLogTest, ErrorsOfOtherThreadsAreWrittenAtOnce) {
  engine::TestApp test;
  // No frame runs between the join and the check, so a line put off until the next frame would
  // fail here.
  std::thread([] { ZelLog::Error("Store", "full"); }).join();
  EXPECT_TRUE(test.Logged("[Store] full", LogKind::Error));
}

TEST(ZelLogTest, WhatIsBelowAnErrorIsForDevelopment) {
  engine::TestApp test;
  ZelLoggerSettings::Instance().productionOverrideLevel = static_cast<ProdLogSeverityWithEmitterLevel>(-1);
  int computed = 0;
  // The counter shows whether the text is built at all. Where kAllSeverities is false the macro
  // must leave its arguments alone, so both the count and the result are compared with that
  // constant.
  ZEL_LOG(WARNING, "Shop", "x" + std::to_string(++computed));
  EXPECT_EQ(computed, kAllSeverities);
  EXPECT_EQ(test.Logged("[Shop] x1", LogKind::Warning), kAllSeverities);
}

TEST(ZelLogTest, InfersTheEmitterWhenTold) {
  engine::TestApp test;
  ZelLoggerSettings::Instance().useStacktrace = true;
  ShopView::Show();
  EXPECT_TRUE(test.Logged("[ShopView] no shop", LogKind::Error));

  // The emitter is the name just before the method: Outer::Inner::Run gives Inner. Colons and
  // spaces inside template arguments must not split a name, as in List. A free function such as
  // Run(int), a frame outside vantor and an empty trace give no emitter.
  const std::pair<const char*, const char*> cases[] = {
      {"  at vantor::ZelLog::Error()\n  at vantor::Outer::Inner::Run(int)\n  at main", "Inner"},
      {"  at vantor::ZelLog::Error()\n  at void vantor::List<std::pair<int, a::b> >::Add<int>(int)", "List"},
      {"  at vantor::ZelLog::Error()\n  at main", ""},
      {"  at vantor::ZelLogger::LogWithSeverity()\n  at engine::App::RunPostedWork()", ""},
      {"  at vantor::Run(int)", ""},
      {"  at vantor::ZelLog::Error()\n  at vantor::Run(int)", ""},
      {"", ""},
  };
  for (const auto& [trace, id] : cases) EXPECT_EQ(GetLogEmitterIdFromStacktrace(trace), id);
}

}  // namespace
}  // namespace vantor
