/*
 * Checks the audio device from both ends: when sources play and end, and what the mix then holds.
 * The application's clock moves by a fixed 0.02 seconds a frame, so times can be worked out in
 * frames. The playing tests run once with an output in memory and once with none, and expect the
 * same of both. The mix tests render that output by hand, frame by frame, and compare levels.
 */
#include "engine/sound/AudioDevice.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/AudioSource.h"
#include "engine/types/Records.h"

namespace engine {
namespace {

// A clip of one constant level, so that the mix is a plain sum.
class Level : public AudioClip {
 public:
  // At 48000 frames a second a level of 0.5 is the value 16384 throughout. The level has to stay
  // below 1, as 32768 doesn't fit into 16 bits.
  explicit Level(double seconds, float level = 0.5f) {
    SetSound(seconds, [=] {
      return SoundSamples{
          1, 48000,
          std::vector<int16_t>(static_cast<size_t>(seconds * 48000), static_cast<int16_t>(std::lround(level * 32768)))};
    });
  }
};

AudioSource& MakeSource(Ptr<AudioClip> clip = New<Level>(1)) {
  auto& source = SceneObject::Create("Source")->Add<AudioSource>();
  source.SetClip(std::move(clip));
  return source;
}

// What plays is the same with and without something to hear it.
class PlayingTest : public testing::TestWithParam<bool> {
 protected:
  PlayingTest() {
    if (GetParam()) AudioDevice::Current().SetOutput(AudioOutput::OpenMemory());
  }
  // Stops at 1000 frames, so that answer means the source didn't end.
  int FramesToEnd(const AudioSource& source) {
    int frames = 0;
    for (; source.IsPlaying() && frames < 1000; ++frames) test.Frames();
    return frames;
  }
  // As a member it is there before the constructor's body asks for the device, which belongs to
  // the application.
  TestApp test{0.02};
};
INSTANTIATE_TEST_SUITE_P(Outputs, PlayingTest, testing::Bool());

TEST_P(PlayingTest, EndsOnTheApplicationsClock) {
  struct Case {
    float delay, pitch, from;
    int frames;
  };
  // One second is 50 frames. A delay of 0.5 adds 25, double pitch halves the 50, and a start at
  // 0.8 leaves 10. A delay of 0.03 is 1.5 frames and half pitch makes 100, so the end falls into
  // frame 102. Pitch 0 never gets there.
  for (const Case& c : {Case{0, 1, 0, 50}, Case{0.5f, 1, 0, 75}, Case{0, 2, 0, 25}, Case{0, 1, 0.8f, 10},
                        Case{0.03f, 0.5f, 0, 102}, Case{0, 0, 0, 1000}}) {
    AudioSource& source = MakeSource();
    source.SetPitch(c.pitch);
    source.SetTime(c.from);
    source.PlayDelayed(c.delay);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(FramesToEnd(source), c.frames) << c.delay << " " << c.pitch << " " << c.from;
    source.Stop();
    EXPECT_EQ(source.Time(), 0);
  }
}

TEST_P(PlayingTest, LoopsPausesAndGoesOn) {
  AudioSource& source = MakeSource();
  int started = 0;
  AudioDevice::Current().Started.Add([&](const AudioSource&) { ++started; });
  source.SetLoop(true);
  source.Play();
  test.Frames(60);
  // 60 frames are 1.2 seconds, which is 0.2 into the second round of the loop.
  EXPECT_NEAR(source.Time(), 0.2f, 1e-4f);
  source.Pause();
  test.Frames(5);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  test.Frames(5);
  // The five frames of the pause don't count, the five after it add 0.1. The same holds below for
  // a pause of the whole application.
  EXPECT_NEAR(source.Time(), 0.3f, 1e-4f);
  test.app.SetPaused(true);
  test.Frames(5);
  test.app.SetPaused(false);
  test.Frames(5);
  EXPECT_NEAR(source.Time(), 0.4f, 1e-4f);
  source.Play();  // again from the beginning
  EXPECT_EQ(source.Time(), 0);
  source.SetLoop(false);
  EXPECT_EQ(FramesToEnd(source), 50);
  // The first start, going on after the pause, and the start from the beginning.
  EXPECT_EQ(started, 3);
}

TEST_P(PlayingTest, FollowsItsObject) {
  AudioSource& source = MakeSource();
  source.SetPlaysOnEnable(true);
  source.Play();
  source.Owner().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_TRUE(test.Logged("switched off", LogKind::Warning));
  source.Owner().SetActive(true);
  EXPECT_TRUE(source.IsPlaying());
  Destroy(Ref(&source.Owner()));
  // The device holds plain pointers to playing sources. These frames would run into the destroyed
  // one if it hadn't been taken off the list.
  test.Frames(3);
}

TEST_P(PlayingTest, MovementChangesThePitch) {
  SceneObject::Create("Ears")->Add<AudioListener>();
  AudioSource& source = MakeSource(New<Level>(10));
  source.SetSpatialBlend(1);
  source.Play();
  // Moves the source for 50 frames, one second, and answers how much of the clip was played
  // meanwhile. The clip lasts ten seconds, so the four flights don't reach its end.
  const auto fly = [&](float speed) {
    const float begin = source.Time();
    for (int i = 0; i < 50; ++i) {
      source.Transform().Translate({0, 0, speed * 0.02f});
      test.Frames();
    }
    return source.Time() - begin;
  };
  // Flying away at a tenth of the speed of sound, 343 / (343 + 34.3) is 0.91; coming back, 343 /
  // (343 - 34.3) is 1.11.
  EXPECT_NEAR(fly(34.3f), 0.91f, 0.01f);
  EXPECT_NEAR(fly(-34.3f), 1.11f, 0.01f);
  EXPECT_NEAR(fly(0), 1, 0.01f);
  // That is 1000 units in one frame, which counts as a jump and must leave the pitch alone.
  EXPECT_NEAR(fly(50000), 1, 0.01f);  // put elsewhere
}

// Levels of the mix, left and right, once it has settled.
class MixTest : public testing::Test {
 protected:
  MixTest() { AudioDevice::Current().SetOutput(AudioOutput::OpenMemory()); }
  AudioSource& Play(float level, Vector3 place = {}, float blend = 0) {
    const auto clip = New<Level>(1, level);
    // Waited for here, so that the source sounds from its first frame.
    test.Await(clip->Prepare(), 1 << 30);  // many frames, as they take no time
    AudioSource& source = MakeSource(clip);
    source.SetLoop(true);
    source.Transform().SetPosition(place);
    source.SetSpatialBlend(blend);
    source.Play();
    return source;
  }
  // Drops six frames in which voices may still fade, then takes the last left and right value of
  // the seventh.
  Vector2 Mix() {
    for (int i = 0; i < 6; ++i) Render();
    const std::vector<float> samples = Render();
    return {samples[samples.size() - 2] / full, samples.back() / full};
  }
  std::vector<float> Render() {
    test.Frames();
    // 960 frames at 48000 a second are the 0.02 seconds of one application frame, so output and
    // clock keep step.
    return AudioDevice::Current().Output()->Render(960);
  }
  TestApp test{0.02};
  // What the output gives for a level of 1. Tests that compare levels measure it first with a
  // sound of known level; until then values are raw.
  float full = 1;
};

// The library leaves some room above a sound of full level: how much is no matter here.
#define EXPECT_MIX(left, right)       \
  {                                   \
    const Vector2 mix = Mix();        \
    EXPECT_NEAR(mix.x, left, 0.01f);  \
    EXPECT_NEAR(mix.y, right, 0.01f); \
  }

TEST_F(MixTest, GroupsHaveVolumes) {
  auto mixer = New<AudioMixer>();
  FromJsonOver(R"({"groups": [{"path": "Master", "parameter": "masterVolume"},
                              {"path": "Master/Music", "parameter": "musicVolume", "volume": -20},
                              {"path": "Master/Musical"}]})",
               *mixer);
  // Finds "Master/Musical" as well, since part of the name is enough.
  const auto groups = mixer->FindGroups("Music");
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0]->Path(), "Master/Music");
  EXPECT_EQ(groups[0]->Mixer(), mixer.Get());

  AudioSource& source = Play(0.5f);
  full = Mix().x * 2;
  EXPECT_MIX(0.5f, 0.5f);
  source.SetOutput(groups[0]);
  // -20 dB is a tenth: 0.5 becomes 0.05.
  EXPECT_MIX(0.05f, 0.05f);
  EXPECT_TRUE(mixer->SetFloat("musicVolume", 0));
  EXPECT_TRUE(mixer->SetFloat("masterVolume", -6.0206f));
  EXPECT_FALSE(mixer->SetFloat("volume", 0));
  EXPECT_EQ(mixer->GetFloat("musicVolume"), 0);
  EXPECT_EQ(mixer->GetFloat("volume"), std::nullopt);
  // -6.0206 dB on the parent group is one half, and the music group is back at 0 dB, so 0.25 is
  // left.
  EXPECT_MIX(0.25f, 0.25f);
  source.SetVolume(0.5f);
  EXPECT_MIX(0.125f, 0.125f);
}

TEST_F(MixTest, TheMostImportantAreHeard) {
  AudioSource& loud = Play(0.4f);
  full = Mix().x / 0.4f;
  Play(0.2f).SetPriority(10);
  AudioSource& quiet = Play(0.1f);
  AudioDevice::Current().SetVoiceLimit(2);
  // 0.4 and 0.2 have the two voices, and the quiet source goes without.
  EXPECT_MIX(0.6f, 0.6f);
  loud.SetVolume(0.1f);  // of equal priority: the louder one
  // The loud source is down to 0.04. Priority 10 keeps its voice, and of the other two the 0.1 is
  // now louder: 0.2 + 0.1.
  EXPECT_MIX(0.3f, 0.3f);
  loud.SetPriority(0);
  // Priority 0 comes before everything else here, however soft: 0.04 + 0.2.
  EXPECT_MIX(0.24f, 0.24f);
  loud.Stop();
  EXPECT_MIX(0.3f, 0.3f);
  // It had no voice for part of the test, but never stopped playing.
  EXPECT_TRUE(quiet.IsPlaying());
}

TEST_F(MixTest, SoundsComeFromTheirPlace) {
  auto& ears = SceneObject::Create("Ears")->Add<AudioListener>();
  ears.Transform().SetPosition({10, 0, 0});
  AudioSource& source = Play(0.5f, {11, 0, 0}, 1);
  full = Mix().y * 2;
  // The source is one unit to the right of the listener, near enough for its full level.
  EXPECT_MIX(0, 0.5f);
  ears.Transform().SetEulerAngles({0, 180, 0});
  EXPECT_MIX(0.5f, 0);
  source.Transform().SetPosition({14, 0, 0});
  // Four units away the usual rolloff leaves a quarter of 0.5.
  EXPECT_MIX(0.125f, 0);
  source.SetRolloffCurve(AnimationCurve::Linear(0, 1, 8, 0));
  // The line falls from 1 to 0 over eight units, so at four it gives one half.
  EXPECT_MIX(0.25f, 0);
  source.SetSpread(180);
  EXPECT_GT(Mix().y, 0.01f);
  source.SetSpatialBlend(0);
  EXPECT_MIX(0.5f, 0.5f);
}

TEST_F(MixTest, NothingClicksWhenSoundsStopAndJump) {
  AudioSource& source = Play(0.5f);
  Mix();
  float last = Render().back(), step = 0;
  // Keeps the largest step between neighbouring values of the right channel. `last` lives on
  // between blocks and calls, so a step at the edge of a block counts, too.
  const auto listen = [&] {
    for (int i = 0; i < 8; ++i) {
      const auto samples = Render();
      for (size_t k = 1; k < samples.size(); k += 2) {
        step = std::max(step, std::abs(samples[k] - last));
        last = samples[k];
      }
    }
  };
  source.SetTime(0.5f);
  listen();
  EXPECT_GT(last, 0.1f);
  source.Pause();
  listen();
  EXPECT_NEAR(last, 0, 1e-4f);
  source.Play();
  listen();
  EXPECT_GT(last, 0.1f);
  source.Stop();
  listen();
  // The clip is one constant level, so steps can come only from stopping, starting and jumping. A
  // hard cut from above 0.1 would be at least ten times this limit.
  EXPECT_LT(step, 0.01f);
}

}  // namespace
}  // namespace engine
