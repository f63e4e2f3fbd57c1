/*
 * Plays feedbacks on real players and looks at their sources and at a recording motor. The first
 * test is about timing, the second about the random choice and the limit on voices.
 */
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
  sound->clips = {AudioClip::FromRecipe({.tracks = {{}}})};
  const auto haptic = New<HapticFeedback>();
  haptic->delay = 0.1f;
  player.feedbacks = {sound, haptic};
  player.Play();
  test.Frames();
  // The sound has no delay and begins at once, while the haptic still waits for its 0.1 s.
  EXPECT_TRUE(player.Get<AudioSource>()->IsPlaying());
  EXPECT_TRUE(haptics.patterns.empty());
  test.Seconds(0.2);
  EXPECT_EQ(haptics.patterns, std::vector{HapticPattern::LightImpact});
}

TEST(SoundFeedbacksTest, SoundsVaryAndAreFewAtOnce) {
  TestApp test;
  const auto sound = New<SoundFeedback>();
  for (int i = 0; i < 3; ++i) sound->clips.push_back(AudioClip::FromRecipe({.tracks = {{}}}));
  sound->pitch = {0.5f, 2};
  sound->voices = 4;
  std::set<AudioClip*> clips;
  std::set<float> pitches;
  for (int i = 0; i < 40; ++i) {
    // Each has the sound of its own, as copies of a template do.
    const auto own = New<SoundFeedback>(*sound);
    auto& player = SceneObject::Create("Creature")->Add<FeedbackPlayer>();
    player.feedbacks = {own};
    // The second play stops the first, so a creature takes up one voice and not two.
    for (int again = 0; again < 2; ++again) own->OnPlay(player);
    // The first four fill the voices and the next sixteen stay silent. After the pause at 19 there
    // is room again, and each later one is stopped before the next begins.
    EXPECT_EQ(own->source->IsPlaying(), i < 4 || i >= 20) << i;
    clips.insert(own->source->Clip().Get());
    if (own->source->IsPlaying()) pitches.insert(own->source->Pitch());
    if (i == 19) test.Seconds(3);
    if (i >= 20) own->source->Stop();
  }
  // Silent creatures never got a clip and have put a null into the set.
  clips.erase(nullptr);
  EXPECT_EQ(clips.size(), 3u);
  // 24 creatures were heard, so this leaves room for a few equal pitches.
  EXPECT_GT(pitches.size(), 20u);
  EXPECT_GE(*pitches.begin(), 0.5f);
  EXPECT_LE(*pitches.rbegin(), 2);
}

}  // namespace
}  // namespace engine
