/*
 * Records ten frames of 0.1 seconds, the last five with a playing source, then loads the file and
 * checks its length and where the sound lies in it.
 */
#include "engine/sound/SoundRecorder.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/AudioSource.h"

namespace engine {
namespace {

TEST(SoundRecorderTest, WritesTheMixHoweverFastFramesGo) {
  const auto file = std::filesystem::temp_directory_path() / ("recorded" + std::to_string(getpid()) + ".wav");
  {
    std::optional<SoundRecorder> recorder;  // ends after the application
    TestApp test(0.1);
    recorder.emplace(file);
    test.Frames(5);
    auto& source = SceneObject::Create("Source")->Add<AudioSource>();
    source.SetClip(AudioClip::FromRecipe({.tracks = {{}}}));
    source.Play();
    test.Frames(5);
    // This fails while opening the file, before it could replace the output that the running
    // recorder uses.
    EXPECT_THROW(SoundRecorder("/no/folder/a.wav"), FileError);
  }
  TestApp test;
  const Ptr<AudioClip> clip = AudioClip::FromFile(file);
  EXPECT_NEAR(clip->Length(), 1, 0.01);
  clip->PrepareNow();
  std::filesystem::remove(file);
  const std::vector<int16_t>& data = clip->Samples()->data;
  const auto loudest = [&](double from, double to) {
    const auto at = [&](double part) { return data.begin() + static_cast<ptrdiff_t>(part * data.size()); };
    return *std::max_element(at(from), at(to));
  };
  // The source starts after five of ten frames, at half of the file; stopping at 0.45 leaves a
  // margin.
  EXPECT_EQ(loudest(0, 0.45), 0);
  EXPECT_GT(loudest(0.5, 0.7), 1000);
}

}  // namespace
}  // namespace engine
