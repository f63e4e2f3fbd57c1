/*
 * Pins down how PerformanceStats sorts and keeps frames, and how FpsGroupUI writes a share, using
 * plain values and no scene.
 */
#include "devtools/overlays/PerformanceStats.h"

#include <gtest/gtest.h>

#include "devtools/overlays/PerformanceStatsUI.h"

namespace vantor {
namespace {

TEST(PerformanceStatsTest, FramesBelongToAGroupByTheirRate) {
  const struct {
    float seconds;
    // The lower bound of a group belongs to it: 9.9 frames per second fall into group 0, but
    // exactly 10 into group 1. The last group is open upwards, so 55 and 240 share it.
    int group;
  } cases[] = {{1 / 9.9f, 0}, {0.1f, 1}, {1 / 45.f, 4}, {1 / 55.f, 5}, {1 / 60.f, 5}, {1 / 240.f, 5}};
  for (const auto& [seconds, group] : cases) {
    PerformanceStats stats("Yard");
    stats.AddFrame(seconds);
    // The only frame fills the whole time, so its group must hold a share of exactly 1.
    EXPECT_EQ(stats.GetPercentileRange(group).timeFraction, 1) << seconds;
  }
}

TEST(PerformanceStatsTest, KeepsTheSlowestFrames) {
  PerformanceStats stats("Yard");
  EXPECT_EQ(stats.ToString(), "Scene: Yard (no data)");
  for (int i = 1; i <= 40; ++i) stats.AddFrame(static_cast<float>(i) / 1000);
  stats.AddFrame(0.01f);
  stats.AddFrame(-1);
  stats.AddFrame(0);
  EXPECT_EQ(stats.SlowestFrames().size(), 25u);
  EXPECT_EQ(stats.SlowestFramesText(3), "40, 39, 38");
  // Of the lengths 1 to 40 ms the 25 longest are 40 down to 16, so the added 10 ms finds no place.
  EXPECT_EQ(stats.SlowestFrames().back(), 0.016f);
  EXPECT_EQ(stats.MinFps(), 25);
  EXPECT_NEAR(stats.AvgFps(), 42 / 0.83f, 0.01f);
  stats.Clear();
  EXPECT_EQ(stats.ToString(), "Scene: Yard (no data)");
}

TEST(PerformanceStatsTest, SharesAreShownAsPercent) {
  const struct {
    float share;
    const char* text;
  } cases[] = {{0, "0%"}, {0.0004f, ">0.0%"}, {0.123f, "12.3%"}, {2, "100%"}, {NAN, "-"}, {-1, "-"}};
  for (const auto& [share, text] : cases) EXPECT_EQ(FpsGroupUI::FractionText(share), text);
}

}  // namespace
}  // namespace vantor
