#pragma once

#include <filesystem>
#include <functional>

#include "engine/base/Task.h"
#include "engine/content/DataAsset.h"
#include "engine/sound/SoundRecipe.h"
#include "engine/sound/SoundSamples.h"

namespace engine {

// A sound that audio sources play. Its length is known at once; its samples are made by a worker, and only where
// something can be heard.
//
//   Name.sound.json   a sound described by a recipe, see SoundRecipe.h
//   Name.wav, .ogg    a recording
class AudioClip : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);
  // Throws FormatError for a file that is no sound of one or two channels.
  static Ptr<AudioClip> FromFile(const std::filesystem::path& file);
  static Ptr<AudioClip> FromRecipe(SoundRecipe recipe);

  // Seconds.
  double Length() const noexcept { return _length; }

  // The samples; none until Prepare has ended. A clip that can't be read stays silent, which is logged once.
  const SoundSamples* Samples();
  // Begins to make the samples, unless that has happened.
  Task<> Prepare();
  // Makes them in this call.
  void PrepareNow();
  // Frees the samples. They can be made again.
  void ForgetSamples() { _samples = {}; }

  void OnLoad() override;

 protected:
  // `read` runs on a worker, so it holds plain data only.
  void SetSound(double length, std::function<SoundSamples()> read);

 private:
  double _length = 0;
  std::function<SoundSamples()> _read;
  Task<SoundSamples> _samples;
};

// An authored recipe.
class SynthesizedClip : public AudioClip, public SoundRecipe {
 public:
  static void Describe(TypeBuilder& type);
  // The recipe was read or changed. Throws FormatError when it makes no sound.
  void RecipeChanged();
};

}  // namespace engine
