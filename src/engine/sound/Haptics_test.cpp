/*
 * Checks through a recording motor which patterns get past the conditions in Haptics::Play.
 */
#include "engine/sound/Haptics.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/sound/Testing.h"

namespace engine {
namespace {

TEST(HapticsTest, PlaysOnlyWhereSupportedAndSwitchedOn) {
  TestApp test;
  Haptics& haptics = Haptics::Current();
  EXPECT_FALSE(haptics.IsSupported());
  // Without a motor both calls must simply do nothing.
  haptics.Play(HapticPattern::Success);
  haptics.Stop();

  const HapticRecorder& recorder = HapticRecorder::Install();
  EXPECT_TRUE(haptics.IsSupported());
  haptics.Play(HapticPattern::Success);
  EXPECT_EQ(recorder.pulses.size(), 2u);
  haptics.SetEnabled(false);
  haptics.Play(HapticPattern::Failure);
  haptics.SetEnabled(true);
  haptics.Play(HapticPattern::None);
  // Neither Failure, played while switched off, nor None has reached the motor.
  EXPECT_EQ(recorder.patterns, std::vector{HapticPattern::Success});
  // Every other pattern can be felt.
  for (const auto& entry : EnumOf<HapticPattern>().Entries()) haptics.Play(static_cast<HapticPattern>(entry.value));
  // The first Success counts as 1, and None is taken off again: 1 + 10 - 1.
  EXPECT_EQ(recorder.patterns.size(), 1 + EnumOf<HapticPattern>().Entries().size() - 1);
}

}  // namespace
}  // namespace engine
