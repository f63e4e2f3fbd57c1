/*
 * Plays whole runs of the program one after another in the same folder, because the figures of a
 * run are told only by the next one. Program prepares the device, the plug-in's answers and the
 * services, and collects the reported events in told. A test lets frames pass, ends the run by
 * quitting or pausing, starts another Program and compares. The limits between the speed classes
 * are checked on a PerformanceContext alone.
 */
#include "analytics/performance/GamePerformanceTracker.h"

#include <gtest/gtest.h>

#include "analytics/performance/PerformanceContext.h"
#include "backend/platform/Plugins.h"
#include "configuration/remote/Testing.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/content/Content.h"
#include "engine/interface/Label.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using Texts = std::vector<std::string>;

// One run of the program, with 64 frames in a second.
struct Program {
  explicit Program(const std::filesystem::path& folder, const std::string& settings = "{}") {
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    engine::Device::Current().cores = 8;
    engine::Device::Current().memory = 4000;
    // Constant answers, so the averages and extremes that are expected below are the same number.
    Measure("getCPUPercentage", {"20"});
    Measure("getConsumedRAM", {"300"});
    Serve<DataCacheLocal>(test);
    // Listens before the tracker is served, because the tracker sends the previous run's events
    // while it starts.
    Serve<AnalyticsService>(test)->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) {
      if (event->Key() != "game_performance") return;
      std::string text;
      for (const auto& [key, value] : event->Parameters()) {
        // Joins the values without their keys and stops here, so the parameters from this one on
        // are not compared.
        if (key == "occurence") break;
        text += (text.empty() ? "" : " ") + value;
      }
      told.push_back(text);
    });
    ServeDocument(test, settings);
    tracker = Serve<GamePerformanceTracker>(test);
    ServicesManagerEvents::InvokeOnServicesInitialized();
  }
  void Measure(const char* method, const PluginReply& reply) {
    Plugins::Current().Set("com.zelkor.performancechecker.PerformanceUsageBridge", method,
                           [reply](const std::string&) { return reply; });
  }
  void Visit(const char* context, double seconds) {
    tracker->SetNewContext(context);
    test.Seconds(seconds);
  }

  // Declared before the TestApp and so destroyed after it, as the listener writes into it.
  Texts told;
  // A 64th of a second is exact in binary, so sums of frame times have no rounding error: 4.5
  // seconds are exactly 288 frames.
  engine::TestApp test{1 / 64.0};
  engine::Ref<GamePerformanceTracker> tracker;
};

class GamePerformanceTrackerTest : public testing::Test {
 protected:
  const engine::TestFolder folder;
};

TEST_F(GamePerformanceTrackerTest, TheNextStartTellsHowEachScreenRan) {
  {
    Program run(folder);
    EXPECT_EQ(run.told, Texts());
    run.Visit("Gameplay", 4.5);
    run.Visit("Shop", 0.1);  // too short to say something
    run.Visit("EndGame", 2.5);
    run.Visit("Gameplay", 2.5);
    run.Visit("EndGame", 2.5);  // still there at the end: only the first visit counts
    run.test.app.Quit();
  }
  {
    Program run(folder);
    // Gameplay has both visits, 288 + 160 = 448 frames in 7 seconds. EndGame has only the 160
    // frames of its first 2.5 seconds, as its second visit wasn't merged before the end. Shop is
    // missing because it was too short.
    EXPECT_EQ(run.told, (Texts{"Gameplay 64 448 0 0 0 1 20 0 1 0 20 300 300 4000 8 7",
                               "EndGame 64 160 0 0 0 1 20 0 1 0 20 300 300 4000 8 2.5"}));
    run.test.app.Quit();
  }
  // The second run deleted what it had sent and added nothing of its own, so the third has nothing
  // to tell.
  EXPECT_EQ(Program(folder).told, Texts());
}

TEST_F(GamePerformanceTrackerTest, FramesAreSortedBySpeed) {
  engine::TestApp test;
  PerformanceContext context("test");
  // The bounds count for the faster class: 14 is very slow, 16 and 29 slow, 30 and 59 regular, 60
  // and 200 fast.
  for (const float fps : {14, 16, 29, 30, 59, 60, 200}) context.RegisterFrame(1 / fps);
  for (const float percent : {14.99f, 15.0f, 24.99f, 25.0f}) context.RegisterCpu(CPUUsage(percent));
  const auto parameters = context.Parameters();
  // The parameters hold shares as text. Multiplied by the total and rounded they give the count
  // back: 2 of 7 is about 0.2857, and times 7 that rounds to 2.
  const auto count = [&](const char* key, int of) { return std::lround(std::stof(*parameters[key]) * of); };
  EXPECT_EQ(count("very_slow_frame_rate", 7), 1);
  EXPECT_EQ(count("slow_frame_rate", 7), 2);
  EXPECT_EQ(count("regular_frame_rate", 7), 2);
  EXPECT_EQ(count("fast_frame_rate", 7), 2);
  EXPECT_EQ(count("low_cpu_percent", 4), 1);
  EXPECT_EQ(count("medium_cpu_percent", 4), 2);
  EXPECT_EQ(count("high_cpu_percent", 4), 1);
}

TEST_F(GamePerformanceTrackerTest, WhatIsNotMeasuredIsNotTold) {
  struct Case {
    const char* settings;
    PluginReply cpu;
    size_t count;
  };
  // Without a processor sample no event is expected, whether the measurement is switched off or
  // the plug-in fails. Without memory samples there is an event, with zeros in their place.
  for (const Case& c :
       {Case{R"({"performance": {"ramUsage": false}})", {"20"}, 1},
        Case{R"({"performance": {"cpuUsage": false}})", {"20"}, 0}, Case{"{}", {"no counters", true}, 0}}) {
    SCOPED_TRACE(c.settings);
    // Each case needs an empty folder, or data left by the one before could be told as its own.
    std::filesystem::remove_all(folder);
    {
      Program run(folder, c.settings);
      // Replaced after the start but in time, since the first sample is taken only after 2
      // seconds.
      run.Measure("getCPUPercentage", c.cpu);
      run.test.Seconds(3);
      // This run never quits: the pause alone has to save the figures.
      run.test.app.SetPaused(true);
    }
    const Texts told = Program(folder).told;
    ASSERT_EQ(told.size(), c.count);
    if (c.count > 0) EXPECT_NE(told[0].find("20 0 0 4000"), std::string::npos) << told[0];
  }
}

TEST_F(GamePerformanceTrackerTest, TheFrameThatCoversTheTimeAwayDoesNotCount) {
  {
    Program run(folder);
    run.test.Seconds(3);
    run.test.app.SetFocus(false);
    // The return sets the flag, and the first frame of the next second uses it up.
    run.test.app.SetFocus(true);
    run.test.Seconds(1);
    run.test.app.Quit();
  }
  const Texts told = Program(folder).told;
  ASSERT_EQ(told.size(), 1u);
  EXPECT_TRUE(told[0].starts_with("default_context 64 255 ")) << told[0];  // one of 256 isn't counted
}

TEST_F(GamePerformanceTrackerTest, DevelopersSeeTheSamples) {
  {
    Program run(folder);
    run.tracker->SetPerfUiVisible(true);
    // Quitting saves the data cache, and with it the flag that the second run reads.
    run.test.app.Quit();
  }
  Program run(folder);
  EXPECT_TRUE(run.tracker->IsPerfUiVisible());
  // Long enough for the first samples, which come after 2 seconds and fill the labels.
  run.test.Seconds(2.5);
  Texts texts;
  for (const auto& label : engine::SceneWorld::Current().FindAll<engine::Label>()) texts.push_back(label->Text());
  // Sorted, so that the test doesn't depend on the order in which the scene lists its labels.
  std::ranges::sort(texts);
  EXPECT_EQ(texts, (Texts{"CPU : 20.00 %", "RAM : 300.00 MB / 4000.00 MB"}));
  run.tracker->SetPerfUiVisible(false);
  // The display is only switched off and not destroyed, yet its labels must no longer be found.
  EXPECT_TRUE(engine::SceneWorld::Current().FindAll<engine::Label>().empty());
}

}  // namespace
}  // namespace vantor
