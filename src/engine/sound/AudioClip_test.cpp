/*
 * Checks clips from the file to the finished samples, then the note language and the synthesizer
 * by themselves. The clip tests write files into a temporary folder, mount it as content, load by
 * name and wait for Prepare before they look at samples. Broken files must give no clip and an
 * error in the log. The other tests call ReadNotes and Synthesize directly and need no
 * application.
 */
#include "engine/sound/AudioClip.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <fstream>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/sound/Synthesizer.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

class AudioClipTest : public testing::Test {
 protected:
  const SoundSamples& SamplesOf(AudioClip& clip) {
    test.Await(clip.Prepare(), 1 << 30);
    return *clip.Samples();
  }
  TestApp test;
  const TestFolder folder;
};

TEST_F(AudioClipTest, ReadsRecordings) {
  std::vector<float> tone(22050 * 2);
  // Left and right are interleaved, so i / 2 is the frame and both channels get the same value.
  for (size_t i = 0; i < tone.size(); ++i) tone[i] = 0.5f * std::sin(static_cast<float>(i / 2) * 0.1f);
  for (const auto& [name, format] : {std::pair("Tone.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_24),
                                     std::pair("Tune.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS)}) {
    SF_INFO info{0, 44100, 2, format, 0, 0};
    SNDFILE* file = sf_open((folder / name).c_str(), SFM_WRITE, &info);
    sf_writef_float(file, tone.data(), 22050);
    sf_close(file);
  }
  std::ofstream(folder / "Noise.wav") << "no sound";
  Content& content = Content::Current();
  content.Mount(folder);
  for (const char* name : {"Tone", "Tune"}) {
    const auto clip = content.Load<AudioClip>(name);
    ASSERT_TRUE(clip) << name;
    EXPECT_DOUBLE_EQ(clip->Length(), 0.5);
    const SoundSamples& samples = SamplesOf(*clip);
    EXPECT_EQ(samples.channels, 2);
    ASSERT_EQ(samples.data.size(), tone.size());
    // Value 20001 is the right channel of frame 10000, about 13548. The tolerance, some 1.5% of
    // full scale, is for Vorbis, which doesn't keep samples exactly.
    EXPECT_NEAR(samples.data[20001], tone[20001] * 32768, 500);
  }
  EXPECT_FALSE(content.Load<AudioClip>("Noise"));
  EXPECT_TRUE(test.Logged("Noise.wav", LogKind::Error));
}

TEST_F(AudioClipTest, MakesSoundsFromRecipes) {
  std::ofstream(folder / "Ping.sound.json") << R"({"peak": 0.25, "tracks": [{"notes": ["A4"], "decay": 0.5}]})";
  std::ofstream(folder / "Typo.sound.json") << R"({"tracks": [{"notes": ["H4"]}]})";
  Content& content = Content::Current();
  content.Mount(folder);
  const auto clip = content.Load<AudioClip>("Ping");
  EXPECT_NEAR(clip->Length(), 0.502, 0.001);
  const SoundSamples& samples = SamplesOf(*clip);
  EXPECT_EQ(samples.channels, 1);
  // Exact, as the length is itself worked out from a count of frames; with one channel, values and
  // frames are the same number.
  EXPECT_EQ(static_cast<double>(samples.data.size()) / samples.rate, clip->Length());
  // The peak of 0.25 times 32768.
  EXPECT_EQ(*std::max_element(samples.data.begin(), samples.data.end()), 8192);
  EXPECT_FALSE(content.Load<AudioClip>("Typo"));
  EXPECT_TRUE(test.Logged("unknown note \"H4\"", LogKind::Error));
}

TEST(SoundRecipeTest, ReadsNotes) {
  // Writes notes as start+length:frequency*volume, in beats and whole hertz, and the beats of the
  // whole track at the end.
  const auto text = [](std::string notes) {
    SoundTrack track{.notes = {std::move(notes)}, .step = 0.5f};
    double beats = 0;
    std::string result;
    for (const SoundNote& note : ReadNotes(track, beats)) {
      result += fmt::format("{}+{}:{:.0f}*{} ", note.start, note.length, note.frequency, note.volume);
    }
    return result + fmt::format("{}", beats);
  };
  // With steps of half a beat the rest takes 0.5 to 1, and the bar line takes no time: four steps,
  // two beats.
  EXPECT_EQ(text("A4 . C#4:50 | Bb3"), "0+0.5:440*1 1+0.5:277*0.5 1.5+0.5:233*1 2");
  // The first dash makes both notes of the chord a step longer. The one after the rest has no note
  // to lengthen, but still takes its step.
  EXPECT_EQ(text("A4+880 - . -"), "0+1:440*1 0+1:880*1 2");
  // The outer group is three steps long and played twice; with the rest that is seven steps, or
  // 3.5 beats.
  EXPECT_EQ(text("[A4 [x]*2]*2 ."),
            "0+0.5:440*1 0.5+0.5:262*1 1+0.5:262*1 1.5+0.5:440*1 2+0.5:262*1 2.5+0.5:262*1 3.5");
  EXPECT_EQ(text(""), "0");
  for (const char* wrong :
       {"A", "A4+", "a4", "A4:x", "[A4", "A4]", "[A4]*0", "[A4]*999999999", "[[[[[[[[[[A4]]]]]]]]]]"}) {
    EXPECT_THROW(text(wrong), FormatError) << wrong;
  }
}

TEST(SynthesizerTest, ALoopOfNothingButRepeatsIsRefused) {
  SoundRecipe recipe{.length = 4, .loop = true};
  // Filling four beats with a pattern of 1e-30 beats would take about 4e30 repeats, so this has to
  // throw rather than begin.
  recipe.tracks.push_back({.notes = {"A3"}, .step = 1e-30f});
  EXPECT_THROW(Synthesize(recipe), FormatError);
}

TEST(SynthesizerTest, LoopsHaveNoSeamAndOthersEndInSilence) {
  // The last note rings on over the end, with its echo and reverb.
  SoundRecipe recipe{.tempo = 240, .length = 4, .loop = true, .reverbTime = 0.5f};
  recipe.tracks.push_back({.notes = {"A3 E4"}, .volume = 0.5f, .reverb = 0.3f, .decay = 0.7f, .echo = {.time = 0.75f}});
  recipe.tracks[0].oscillators = {{.wave = SoundWave::Triangle}};
  const SoundSamples loop = Synthesize(recipe);
  // Four beats at 240 a minute are one second: 48000 frames of two channels.
  ASSERT_EQ(loop.data.size(), 48000u * 2);
  // Wraps around, so that left(48000) is the first frame again, as a player of the loop would hear
  // it.
  const auto left = [&](size_t i) { return loop.data[i % 48000 * 2]; };
  int largest = 0;
  for (size_t i = 0; i < 47999; ++i) largest = std::max(largest, std::abs(left(i + 1) - left(i)));
  // Without this a loop that has faded out before its end would pass the check of the seam, too.
  EXPECT_GT(std::abs(left(47999)), 0);
  EXPECT_LE(std::abs(left(48000) - left(47999)), largest);
  // Its second half repeats the first, so both have the same rest of what was before.
  for (size_t i = 0; i < 24000; i += 97) EXPECT_NEAR(left(i), left(i + 24000), 40) << i;

  recipe.loop = false;
  recipe.length = 0.9f;
  const SoundSamples once = Synthesize(recipe);
  EXPECT_EQ(once.data.front(), 0);
  EXPECT_EQ(once.data.back(), 0);
}

}  // namespace
}  // namespace engine
