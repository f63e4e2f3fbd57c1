/*
 * Plays voices through OpenAL, on a sound card or into memory that Render reads. Start uploads a
 * clip's samples the first time, takes a free source and answers its index, by which Change, Stop
 * and LetEnd find it again. A voice that is let go isn't free at once: BeginChanges collects those
 * that have faded or ended, and deletes the buffers of clips that are gone. It has to be called
 * regularly, or voices and buffers pile up.
 */
#include "engine/sound/AudioOutput.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <string_view>

#include "engine/base/LogConsole.h"
#include "engine/sound/AudioClip.h"

namespace engine {

namespace {

// The radius that makes a source at this distance come from `spread` degrees around the listener.
float RadiusFor(float distance, float spread) {
  // At 180 degrees both formulas give the distance itself. Beyond that the radius grows quickly,
  // to 180 times the distance at 359 degrees; at 360 the divisor would be 0.
  const float angle = std::clamp(spread, 0.0f, 359.0f) * kRadians;
  constexpr float pi = std::numbers::pi_v<float>;
  return angle <= pi ? distance * std::sin(angle / 2) : distance * pi / (2 * pi - angle);
}

// ALSA calls this as its error handler, so the parameters have to match its handler type.
void Ignore(const char* file, int line, const char* function, int error, const char* format, ...) {}

// The libraries tell the terminal at length that there's no card, which is no fault here. ALSOFT_LOGLEVEL and
// LIBASOUND_DEBUG bring their words back.
void HushLibraries() {
  // The last 0 leaves a value alone that the user has set.
  setenv("ALSOFT_LOGLEVEL", "0", 0);
  if (std::getenv("LIBASOUND_DEBUG") != nullptr) return;
  // Looked up at run time, so the program starts on machines without this library too. The handle
  // stays open, which keeps the library and its handler loaded.
  void* library = dlopen("libasound.so.2", RTLD_LAZY);  // the one that OpenAL will use
  void* function = library != nullptr ? dlsym(library, "snd_lib_error_set_handler") : nullptr;
  if (function != nullptr) reinterpret_cast<int (*)(decltype(&Ignore))>(function)(&Ignore);
}

}  // namespace

struct AudioOutput::Card {
  struct Buffer {
    Ref<AudioClip> clip;
    ALuint id = 0;
  };
  // Held voices belong to a caller. Ending ones play until their clip is over, Fading ones are
  // silent and wait for their count; BeginChanges makes both Free.
  enum class Use { Free, Held, Ending, Fading };
  struct Voice {
    ALuint source = 0;
    Use use = Use::Free;
    int fade = 0;  // changes until its silence has reached the card
    // Keeps the clip alive while the source uses its buffer. The reference in Buffer doesn't, and
    // so tells when a buffer can go.
    Ptr<AudioClip> clip;
  };

  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  bool waits = false;  // for samples
  std::vector<Buffer> buffers;
  std::vector<Voice> voices;

  Card(ALCdevice* device, const ALCint* attributes) : device(device), context(alcCreateContext(device, attributes)) {
    // The destructor still closes the device, and OpenCard looks for the missing context.
    if (context == nullptr) return;
    alcMakeContextCurrent(context);
    alDistanceModel(AL_NONE);  // the sources' own curves count
  }
  ~Card() {
    if (context != nullptr) {
      ALCcontext* other = alcGetCurrentContext();  // that of its successor
      // AL calls act on the current context, so this one must be current while its objects are
      // deleted. Sources go first, since a buffer that is attached to one can't be deleted, and
      // the context itself must not be current when it is destroyed.
      alcMakeContextCurrent(context);
      for (Voice& voice : voices) alDeleteSources(1, &voice.source);
      for (Buffer& buffer : buffers) alDeleteBuffers(1, &buffer.id);
      alcMakeContextCurrent(other != context ? other : nullptr);
      alcDestroyContext(context);
    }
    alcCloseDevice(device);
  }
  Card(const Card&) = delete;
  Card& operator=(const Card&) = delete;

  void Free(Voice& voice) {
    alSourceStop(voice.source);
    // Without this the buffer would count as used and couldn't be deleted later.
    alSourcei(voice.source, AL_BUFFER, 0);
    voice.clip = nullptr;
    voice.use = Use::Free;
  }

  // None when the clip has no samples yet.
  ALuint BufferOf(const Ptr<AudioClip>& clip) {
    // All voices of a clip share one buffer.
    for (const Buffer& buffer : buffers) {
      if (buffer.clip == clip.Get()) return buffer.id;
    }
    if (waits) clip->PrepareNow();
    const SoundSamples* samples = clip->Samples();
    if (samples == nullptr) return 0;
    // The library plays a single channel from the front, which is weaker than the same sound on both sides.
    std::vector<int16_t> both;
    if (samples->channels == 1) {
      both.reserve(samples->data.size() * 2);
      for (const int16_t sample : samples->data) both.insert(both.end(), 2, sample);
    }
    const std::vector<int16_t>& data = samples->channels == 1 ? both : samples->data;
    alGetError();  // what happened before is no matter here
    ALuint id = 0;
    alGenBuffers(1, &id);
    alBufferData(id, AL_FORMAT_STEREO16, data.data(), static_cast<ALsizei>(data.size() * sizeof(int16_t)),
                 samples->rate);
    // A failure is only logged. The clip is listed below all the same, so later starts find the
    // entry and don't upload again.
    if (alGetError() != AL_NO_ERROR) LogError("The sound card has no memory for the sound " + clip->Id() + ".");
    buffers.push_back({Ref<AudioClip>(clip), id});
    // The library has made its own copy by now.
    clip->ForgetSamples();
    return id;
  }

  // Voices are reused but never removed from the list, so an index stays valid as long as the
  // card. The answer is -1 when the library grants no more sources.
  int FreeVoice() {
    for (size_t i = 0; i < voices.size(); ++i) {
      if (voices[i].use == Use::Free) return static_cast<int>(i);
    }
    Voice voice;
    alGenSources(1, &voice.source);
    if (alGetError() != AL_NO_ERROR) return -1;
    // Places are given as seen from the listener, so the library's own listener stays at the
    // origin.
    alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
    // The limit is 1 by default, which would cut off groups and sources that are louder than that.
    alSourcef(voice.source, AL_MAX_GAIN, 100);
    voices.push_back(std::move(voice));
    return static_cast<int>(voices.size()) - 1;
  }
};

AudioOutput::AudioOutput(std::unique_ptr<Card> card) : _card(std::move(card)) {}
AudioOutput::~AudioOutput() = default;

std::unique_ptr<AudioOutput> AudioOutput::OpenCard() {
  HushLibraries();
  ALCdevice* device = alcOpenDevice(nullptr);
  if (device == nullptr) return nullptr;
  constexpr ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};  // for the fullest moments
  auto card = std::make_unique<Card>(device, attributes);
  // The library's stand-in for a missing card would mix for nobody.
  const bool silent = std::string_view(alcGetString(device, ALC_ALL_DEVICES_SPECIFIER)) == "No Output";
  // Leaving here destroys the card, which closes the device.
  if (card->context == nullptr || silent) return nullptr;
  return std::unique_ptr<AudioOutput>(new AudioOutput(std::move(card)));
}

std::unique_ptr<AudioOutput> AudioOutput::OpenMemory() {
  // The format must be what Render reads: two floats a moment, at kRate. Limiter and HRTF are off
  // so that they don't alter the mix.
  constexpr ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                                   ALC_STEREO_SOFT,
                                   ALC_FORMAT_TYPE_SOFT,
                                   ALC_FLOAT_SOFT,
                                   ALC_FREQUENCY,
                                   kRate,
                                   ALC_OUTPUT_LIMITER_SOFT,
                                   ALC_FALSE,
                                   ALC_HRTF_SOFT,
                                   ALC_FALSE,
                                   0};
  auto card = std::make_unique<Card>(alcLoopbackOpenDeviceSOFT(nullptr), attributes);
  card->waits = true;
  return std::unique_ptr<AudioOutput>(new AudioOutput(std::move(card)));
}

bool AudioOutput::IsConnected() const {
  // Stays true when the device can't answer the question.
  ALCint connected = ALC_TRUE;
  alcGetIntegerv(_card->device, ALC_CONNECTED, 1, &connected);
  return connected != ALC_FALSE;
}

void AudioOutput::SetPaused(bool paused) {
  if (paused) {
    alcDevicePauseSOFT(_card->device);
  } else {
    alcDeviceResumeSOFT(_card->device);
  }
}

std::vector<float> AudioOutput::Render(int moments) {
  // 480 moments are 960 floats, a hundredth of a second.
  std::vector<float> samples(static_cast<size_t>(moments) * 2);
  alcRenderSamplesSOFT(_card->device, samples.data(), moments);
  return samples;
}

void AudioOutput::BeginChanges() {
  for (Card::Voice& voice : _card->voices) {
    // Only Ending voices are asked for their state. The others keep this value, so a Held voice is
    // not taken from its caller even when its sound is over.
    ALint state = AL_PLAYING;
    if (voice.use == Card::Use::Ending) alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING || (voice.use == Card::Use::Fading && --voice.fade == 0)) _card->Free(voice);
  }
  // Comes after the voices were freed, since one of them may have held the last pointer to a clip
  // and still had its buffer attached.
  std::erase_if(_card->buffers, [](const Card::Buffer& buffer) {
    if (buffer.clip) return false;
    alDeleteBuffers(1, &buffer.id);
    return true;
  });
  alDeferUpdatesSOFT();
}

void AudioOutput::EndChanges() { alProcessUpdatesSOFT(); }

int AudioOutput::Start(const Ptr<AudioClip>& clip, double time, const VoiceSettings& settings) {
  // The buffer comes first, so that a clip without samples takes no voice.
  const ALuint buffer = _card->BufferOf(clip);
  const int voice = buffer != 0 ? _card->FreeVoice() : -1;
  if (voice < 0) return -1;
  Card::Voice& started = _card->voices[static_cast<size_t>(voice)];
  started.use = Card::Use::Held;
  started.clip = clip;
  alSourcei(started.source, AL_BUFFER, static_cast<ALint>(buffer));
  Change(voice, settings);
  // Must follow Change, which has just set the real gain; the next Change raises it again.
  if (time > 0) alSourcef(started.source, AL_GAIN, 0);  // in the middle of a sound it comes in softly, without a click
  // The library refuses an offset at or past the end, so 2 s into a clip of 2 s becomes 1.999.
  alSourcef(started.source, AL_SEC_OFFSET, static_cast<float>(std::min(time, clip->Length() - 0.001)));
  alSourcePlay(started.source);
  return voice;
}

void AudioOutput::Change(int voice, const VoiceSettings& settings) {
  const ALuint source = _card->voices[static_cast<size_t>(voice)].source;
  alSourcef(source, AL_GAIN, settings.gain);
  alSourcef(source, AL_PITCH, settings.pitch);
  alSourcei(source, AL_LOOPING, settings.loop);
  const bool hasPlace = settings.spatialBlend > 0;
  const Vector3 place = hasPlace ? settings.place : Vector3();
  // OpenAL looks along negative z: a place with z = 5 goes to -5, in front of the listener.
  alSource3f(source, AL_POSITION, place.x, place.y, -place.z);
  // The buffers are all stereo, and with AL_AUTO_SOFT the library gives those no place.
  alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, hasPlace ? AL_TRUE : AL_AUTO_SOFT);
  // A blend of 0.5 with a spread of 0 gives 180 degrees, so the radius equals the distance and the
  // sound comes from half of the circle.
  alSourcef(source, AL_SOURCE_RADIUS, RadiusFor(place.Length(), Lerp(360.0f, settings.spread, settings.spatialBlend)));
}

void AudioOutput::Stop(int voice) {
  Card::Voice& stopped = _card->voices[static_cast<size_t>(voice)];
  alSourcef(stopped.source, AL_GAIN, 0);
  stopped.use = Card::Use::Fading;
  // BeginChanges counts this down, so the fourth call from now frees the voice. Its index must not
  // be used any more, since it can then go to another sound.
  stopped.fade = 4;
}

// A looping voice must be stopped instead, since it never reaches an end and would not be freed.
void AudioOutput::LetEnd(int voice) { _card->voices[static_cast<size_t>(voice)].use = Card::Use::Ending; }

}  // namespace engine
