#include "engine/sound/SoundFeedbacks.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Testing.h"

namespace engine {
namespace {

TEST(SoundFeedbacksTest, AreHeardAndFelt) {
  TestApp test;
  const HapticRecorder& haptics = HapticRecorder::Install();
  auto& player = SceneObject::Create("Button")->Add<FeedbackPlayer>();
  const auto sound = New<SoundFeedback>();
  sound->clip = AudioClip::FromRecipe({.tracks = {{}}});
  const auto haptic = New<HapticFeedback>();
  haptic->delay = 0.1f;
  player.feedbacks = {sound, haptic};
  player.Play();
  test.Frames();
  EXPECT_TRUE(player.Get<AudioSource>()->IsPlaying());
  EXPECT_TRUE(haptics.patterns.empty());
  test.Seconds(0.2);
  EXPECT_EQ(haptics.patterns, std::vector{HapticPattern::LightImpact});
}

}  // namespace
}  // namespace engine
