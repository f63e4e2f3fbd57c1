/*
 * Keeps a sound as its length and a function that makes its samples, and runs that function once
 * samples are wanted. SetSound stores the two and drops older samples; the first Prepare hands the
 * function to a worker, and later calls wait for the same task. Recordings and recipes differ in
 * the function they give. A failed task stays in place, so asking for the samples again doesn't
 * start another try.
 */
#include "engine/sound/AudioClip.h"

#include <sndfile.h>

#include "engine/base/App.h"
#include "engine/base/Workers.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/Synthesizer.h"
#include "engine/types/Describe.h"

namespace engine {

void AudioClip::Describe(TypeBuilder& type) { type.Class<AudioClip>().Base<DataAsset>(); }

void SynthesizedClip::Describe(TypeBuilder& type) {
  type.Class<SynthesizedClip>().Base<AudioClip>().Base<SoundRecipe>().AfterRead(&SynthesizedClip::RecipeChanged);
}

void AudioClip::SetSound(double length, std::function<SoundSamples()> read) {
  _length = length;
  _read = std::move(read);
  _samples = {};
}

void AudioClip::OnLoad() {
  if (AudioDevice::Current().Output() != nullptr) Prepare().Forget();
}

Task<> AudioClip::Prepare() {
  if (!_read) co_return;
  if (!_samples) _samples = RunOnWorker(_read);
  // Held here, since SetSound or ForgetSamples may replace the member while this waits.
  const Task<SoundSamples> samples = _samples;
  co_await Settled(samples);
  if (samples.Error()) throw FormatError("The sound " + Id() + " can't be played: " + MessageOf(samples.Error()));
}

void AudioClip::PrepareNow() {
  // A failed task counts as completed too. A worker that is still busy isn't waited for: the
  // function runs here as well, and its result takes the place of that task.
  if (!_read || (_samples && _samples.IsCompleted())) return;
  try {
    _samples = Task<SoundSamples>::From(_read());
  } catch (...) {
    _samples = Task<SoundSamples>::Failed(std::current_exception());
    Prepare().Forget();  // tells of it
  }
}

const SoundSamples* AudioClip::Samples() {
  if (!_samples) Prepare().Forget();
  return _samples && _samples.IsCompletedSuccessfully() ? &_samples.Result() : nullptr;
}

// --- recordings ---

namespace {

class SoundFile {
 public:
  explicit SoundFile(const std::filesystem::path& path) : _file(sf_open(path.c_str(), SFM_READ, &_info)) {
    if (_file == nullptr) throw FormatError(std::string("A sound can't be read: ") + sf_strerror(nullptr));
    sf_command(_file, SFC_SET_CLIPPING, nullptr, SF_TRUE);
  }
  ~SoundFile() { sf_close(_file); }
  SoundFile(const SoundFile&) = delete;
  SoundFile& operator=(const SoundFile&) = delete;

  const SF_INFO& Info() const noexcept { return _info; }
  SoundSamples Read() {
    SoundSamples samples{_info.channels, _info.samplerate, {}};
    samples.data.resize(static_cast<size_t>(_info.frames * _info.channels));
    const sf_count_t count = sf_readf_short(_file, samples.data.data(), _info.frames);
    // Frames are counted, not values: 22050 frames of two channels are 44100 values. Where fewer
    // could be read than the header promised, the tail is cut off.
    samples.data.resize(static_cast<size_t>(count * _info.channels));
    return samples;
  }

 private:
  // Stays before _file: sf_open fills it while _file is being initialised, and initialising it
  // later would wipe that.
  SF_INFO _info{};
  SNDFILE* _file;
};

}  // namespace

Ptr<AudioClip> AudioClip::FromFile(const std::filesystem::path& path) {
  const SF_INFO info = SoundFile(path).Info();
  if (info.frames <= 0 || info.samplerate <= 0 || info.channels < 1 || info.channels > 2) {
    throw FormatError("A sound has one or two channels, and some length.");
  }
  auto clip = New<AudioClip>();
  // Holds the path and no open file, so the recording must still be there when the samples are
  // made.
  clip->SetSound(static_cast<double>(info.frames) / info.samplerate, [path] { return SoundFile(path).Read(); });
  return clip;
}

// --- recipes ---

Ptr<AudioClip> AudioClip::FromRecipe(SoundRecipe recipe) {
  auto clip = New<SynthesizedClip>();
  static_cast<SoundRecipe&>(*clip) = std::move(recipe);
  clip->RecipeChanged();
  return clip;
}

void SynthesizedClip::RecipeChanged() {
  const double length = static_cast<double>(SynthesizedLength(*this)) / kSynthesizerRate;
  // Copies the recipe part alone, so the worker doesn't read a clip that may change meanwhile.
  SetSound(length, [recipe = static_cast<const SoundRecipe&>(*this)] { return Synthesize(recipe); });
}

}  // namespace engine
