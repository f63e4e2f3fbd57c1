/*
 * Computes a recipe's sound as 16-bit samples. MakePlan first reads and checks all tracks and
 * works out how long the sound lasts, so both public functions agree on the length. Synthesize
 * then makes each track in a line of its own, note by note through oscillators, filter and
 * envelope, adds drive and echo, and mixes it by pan into left and right and by share into one
 * common reverb line. At the end the tail is wrapped around or faded and the whole is scaled to
 * the peak. Oscillators and filters live for one note.
 */
#include "engine/sound/Synthesizer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/base/Error.h"
#include "engine/base/Math.h"
#include "engine/sound/SoundRecipe.h"

namespace engine {

namespace {

constexpr float kRate = kSynthesizerRate;
constexpr float kPi = std::numbers::pi_v<float>;
constexpr double kLongest = 600;  // seconds
constexpr size_t kMostNotes = 1'000'000;
constexpr float kQuiet = 0.001f;  // an echo below it isn't worth its time
constexpr float kFadeOut = 0.005f;

using Line = std::vector<float>;

// From 1 to 0 while `x` goes from 0 to 1: fast at first and smooth at the end, the way struck things die away.
float Fall(float x) {
  if (x >= 1) return 0;
  const float rest = 1 - x;
  return rest * rest * rest;
}

// --- one note ---

// Notes are made in short blocks. Pitch, volume and filter change from block to block; the volume does so smoothly.
constexpr size_t kBlock = 32;
using Block = std::array<float, kBlock>;

// sin(2 pi phase) for a phase in [0, 1), right to about 1e-5.
float Sine(float phase) {
  // The phase is folded into the first quarter, where the series is accurate, and x keeps the
  // sign: for 0.75, x is -0.25, `folded` is pi / 2 and the result -1.
  const float x = 0.5f - phase;
  const float folded = 2 * kPi * (0.25f - std::abs(std::abs(x) - 0.25f));
  const float s = folded * folded;
  const float sine = folded * (1 + s * (-1.0f / 6 + s * (1.0f / 120 + s * (-1.0f / 5040 + s * (1.0f / 362880)))));
  return std::copysign(sine, x);
}

// Rounds the corner that a wave makes where its phase starts anew, which keeps most overtones below half the rate.
float Corner(float phase, float step) {
  // `step` is the phase that one moment takes. Only the moments next to the jump are changed: at
  // phase 0 the result is -1, which lifts a saw from -1 to 0, the middle of its jump.
  const float after = 1 - phase / step, before = 1 - (1 - phase) / step;
  return (before > 0 ? before * before : 0) - (after > 0 ? after * after : 0);
}

// Cuts towards zero, so the phase must not be negative; callers add 0.75 or 1 first where it could
// be.
float WrapPhase(float phase) { return phase - static_cast<float>(static_cast<int>(phase)); }

class Oscillator {
 public:
  // A saw begins in the middle of its phase, where its value is 0, so the note doesn't start with
  // a jump. The recipe is kept by reference and has to outlive the oscillator.
  explicit Oscillator(const SoundOscillator& recipe)
      : _recipe(recipe),
        _ratio(std::exp2(recipe.pitch / 12)),
        _width(std::clamp(recipe.width, 0.01f, 0.99f)),
        _phase(recipe.wave == SoundWave::Saw ? 0.5f : 0) {}

  // `frequency` as a share of the rate, `seconds` since the note began.
  void Add(Block& to, float frequency, float seconds) {
    const float step = std::min(frequency * _ratio, 0.45f);
    const float gain = GainAt(seconds);
    // The gain runs in a straight line to its value at the next block's beginning, so blocks join
    // without a step.
    const float change = (GainAt(seconds + kBlock / kRate) - gain) / kBlock;
    Block wave;
    Fill(wave, step);
    for (size_t i = 0; i < kBlock; ++i) to[i] += wave[i] * (gain + change * static_cast<float>(i));
    _phase = WrapPhase(_phase + step * kBlock);
  }

 private:
  float GainAt(float seconds) const {
    return _recipe.decay > 0 ? _recipe.volume * Fall(seconds / _recipe.decay) : _recipe.volume;
  }

  void Fill(Block& wave, float step) {
    if (_recipe.wave == SoundWave::Noise) {
      for (float& value : wave) {
        // Unsigned arithmetic wraps around by definition and the seed is fixed, so a recipe gives
        // the same noise each time. Pitch has no effect on it.
        _noise = _noise * 1664525u + 1013904223u;
        value = static_cast<float>(static_cast<int32_t>(_noise)) * 0x1p-31f;
      }
      return;
    }
    for (size_t i = 0; i < kBlock; ++i) wave[i] = WrapPhase(_phase + step * static_cast<float>(i));
    switch (_recipe.wave) {
      case SoundWave::Sine:
        for (float& value : wave) value = Sine(value);
        break;
      case SoundWave::Triangle:
        for (float& value : wave) value = std::abs(4 * WrapPhase(value + 0.75f) - 2) - 1;
        break;
      case SoundWave::Saw:
        for (float& value : wave) value = 2 * value - 1 - Corner(value, step);
        break;
      case SoundWave::Square: {
        // With width 0.1, `middle` is -0.8: the wave is 1.8 for a tenth of the time and -0.2 for
        // the rest, 0 on average.
        const float middle = 2 * _width - 1;  // taken away, or a narrow pulse would push the speaker to one side
        for (float& value : wave) {
          const float sinceFall = WrapPhase(value - _width + 1);
          value = (value < _width ? 1.0f : -1.0f) - middle + Corner(value, step) - Corner(sinceFall, step);
        }
        break;
      }
      case SoundWave::Noise:
        break;
    }
  }

  const SoundOscillator& _recipe;
  float _ratio, _width;
  float _phase;
  uint32_t _noise = 20011;
};

// A state variable filter, which stays calm while its frequency moves.
class Filter {
 public:
  // Damping goes from 2 without resonance down to 0.04; at 0 the filter would ring on without end.
  explicit Filter(const SoundFilter& recipe)
      : _recipe(recipe), _damping(2 - 2 * std::clamp(recipe.resonance, 0.0f, 0.98f)) {}

  void Run(Block& block, float seconds) {
    SetTime(seconds);
    for (float& value : block) value = Next(value);
  }

 private:
  void SetTime(float seconds) {
    float frequency = _recipe.from;
    if (_recipe.to > 0 && _recipe.time > 0) {
      const float x = std::min(seconds / _recipe.time, 1.0f);
      // Moves by ratio, not by Hz, and slows down towards the end: from 1000 to 4000, half the
      // time gives 1000 * 4^0.75, about 2828 Hz.
      frequency *= std::pow(_recipe.to / _recipe.from, x * (2 - x));
    }
    // tan grows without bound towards half the rate, so the frequency is kept between 9.6 and
    // 21600 Hz.
    const float g = std::tan(kPi * std::clamp(frequency / kRate, 0.0002f, 0.45f));
    _a1 = 1 / (1 + g * (g + _damping));
    _a2 = g * _a1;
    _a3 = g * _a2;
  }

  // _low and _band carry the filter's state from one moment to the next, so samples have to pass
  // once each and in order.
  float Next(float in) {
    const float v3 = in - _low;
    const float band = _a1 * _band + _a2 * v3;
    const float low = _low + _a2 * _band + _a3 * v3;
    _band = 2 * band - _band;
    _low = 2 * low - _low;
    switch (_recipe.kind) {
      case SoundFilterKind::LowPass:
        return low;
      case SoundFilterKind::BandPass:
        return band * _damping;
      case SoundFilterKind::HighPass:
        return in - _damping * band - low;
      case SoundFilterKind::None:
        break;
    }
    return in;
  }

  const SoundFilter& _recipe;
  float _damping;
  float _a1 = 0, _a2 = 0, _a3 = 0;
  float _low = 0, _band = 0;
};

// Seconds that a note of this length sounds.
float SoundingTime(const SoundTrack& track, float held) {
  return track.sustain > 0 ? std::max(held, track.attack) + track.release : track.attack + track.decay;
}

float Envelope(const SoundTrack& track, float held, float seconds) {
  const auto holding = [&track](float at) {
    if (at < track.attack) return at / track.attack;
    const float decayed = track.decay > 0 ? Fall((at - track.attack) / track.decay) : 0;
    return track.sustain + (1 - track.sustain) * decayed;
  };
  if (track.sustain <= 0) return holding(seconds);
  // The release starts no earlier than the end of the attack and from the level reached there, so
  // a short note still comes to its full volume.
  const float release = std::max(held, track.attack);
  if (seconds < release) return holding(seconds);
  return track.release > 0 ? holding(release) * Fall((seconds - release) / track.release) : 0;
}

void AddNote(const SoundTrack& track, const SoundNote& note, float beat, Line& to) {
  const float held = static_cast<float>(note.length) * beat;
  const auto begin = static_cast<size_t>(std::llround(note.start * beat * kRate));
  const auto end = std::min(to.size(), begin + static_cast<size_t>(SoundingTime(track, held) * kRate));
  std::vector<Oscillator> oscillators(track.oscillators.begin(), track.oscillators.end());
  Filter filter(track.filter);
  // Begins at 0 and moves during each block to the envelope's value at the block's end, so even a
  // note without attack rises over 32 moments instead of clicking.
  float volume = 0;
  for (size_t at = begin; at < end; at += kBlock) {
    const float seconds = static_cast<float>(at - begin) / kRate;
    float frequency = note.frequency / kRate;
    if (track.slide != 0 && track.slideTime > 0) {
      frequency *= std::exp2(track.slide / 12 * Fall(seconds / track.slideTime));
    }
    Block block{};
    for (Oscillator& oscillator : oscillators) oscillator.Add(block, frequency, seconds);
    if (track.filter.kind != SoundFilterKind::None) filter.Run(block, seconds);
    const float change = (Envelope(track, held, seconds + kBlock / kRate) * note.volume - volume) / kBlock;
    for (size_t i = 0; i < std::min(kBlock, end - at); ++i) to[at + i] += block[i] * (volume += change);
  }
}

// --- effects ---

void AddDrive(float drive, Line& line) {
  constexpr float kKept = 0.997f;  // what bending leaves of a constant level is taken away, below about 20 Hz
  float before = 0, out = 0;
  for (float& value : line) {
    // Dividing keeps a level of 1 at 1 while quieter ones rise: with drive 1, 0.5 becomes tanh(1)
    // / tanh(2), about 0.79.
    const float bent = std::tanh(value * (1 + drive)) / std::tanh(1 + drive);
    out = bent - before + kKept * out;
    before = bent;
    value = out;
  }
}

float EchoSeconds(const SoundEcho& echo, float beat) {
  if (echo.time <= 0 || echo.volume <= 0) return 0;
  const float feedback = std::clamp(echo.feedback, 0.0f, 0.95f);
  // Counts repeats until they fall below kQuiet: with feedback 0.4, log(0.001) / log(0.4) is about
  // 7.5, so there are 1 + 8 = 9. The limit of 0.95 keeps the number finite.
  const float repeats = feedback > 0 ? 1 + std::ceil(std::log(kQuiet) / std::log(feedback)) : 1;
  return repeats * echo.time * beat;
}

void AddEcho(const SoundEcho& echo, float beat, Line& line) {
  if (EchoSeconds(echo, beat) <= 0) return;
  // With a delay of 0, repeats[i] would read itself before it is made.
  const auto delay = std::max<size_t>(1, static_cast<size_t>(echo.time * beat * kRate));
  const float feedback = std::clamp(echo.feedback, 0.0f, 0.95f);
  Line repeats(line.size());
  for (size_t i = delay; i < line.size(); ++i) repeats[i] = line[i - delay] + repeats[i - delay] * feedback;
  for (size_t i = 0; i < line.size(); ++i) line[i] += repeats[i] * echo.volume;
}

// Eight delays that feed each other. Half of them is heard left, the other half right.
void AddReverb(const Line& in, float seconds, Line& left, Line& right) {
  constexpr std::array<size_t, 8> kDelays{1433, 1601, 1867, 2053, 2251, 2399, 2621, 2797};
  constexpr float kBrightness = 0.55f;  // of what goes around again
  std::array<Line, 8> lines;
  std::array<size_t, 8> at{};
  std::array<float, 8> gains{}, soft{}, out{};
  for (size_t k = 0; k < lines.size(); ++k) {
    lines[k].resize(kDelays[k]);
    // Each trip through a delay loses so much that a thousandth is left after `seconds`: 2399
    // moments with 1 second give 0.001^0.05, about 0.71.
    gains[k] = std::pow(kQuiet, static_cast<float>(kDelays[k]) / kRate / seconds);
  }
  for (size_t i = 0; i < in.size(); ++i) {
    float sum = 0;
    for (size_t k = 0; k < lines.size(); ++k) {
      soft[k] += kBrightness * (lines[k][at[k]] - soft[k]);
      out[k] = soft[k] * gains[k];
      sum += out[k];
    }
    for (size_t k = 0; k < lines.size(); ++k) {
      // Each line gets its own output back less a quarter of the sum. For eight lines this mix
      // keeps the energy as it is, so only the gains and the softening make the sound die away.
      lines[k][at[k]] = in[i] + out[k] - sum / 4;
      at[k] = at[k] + 1 < kDelays[k] ? at[k] + 1 : 0;
    }
    left[i] += (out[0] - out[2] + out[4] - out[6]) / 2;
    right[i] += (out[1] - out[3] + out[5] - out[7]) / 2;
  }
}

// --- the whole ---

struct Plan {
  float beat = 1;                             // seconds
  size_t length = 0;                          // moments that are heard
  size_t end = 0;                             // when the last echo has gone
  std::vector<std::vector<SoundNote>> notes;  // of each track
};

Plan MakePlan(const SoundRecipe& recipe) {
  if (!(recipe.tempo > 0)) throw FormatError("A sound has no tempo.");
  Plan plan;
  plan.beat = 60 / recipe.tempo;
  double longest = recipe.length;
  std::vector<double> beats(recipe.tracks.size());
  for (size_t i = 0; i < recipe.tracks.size(); ++i) {
    plan.notes.push_back(ReadNotes(recipe.tracks[i], beats[i]));
    if (recipe.length <= 0) longest = std::max(longest, beats[i]);
  }
  // Checked before tracks are repeated, which bounds the loop below. NaN fails it too.
  if (!(longest * plan.beat <= kLongest)) throw FormatError("A sound is longer than ten minutes.");

  double end = 0;
  for (size_t i = 0; i < recipe.tracks.size(); ++i) {
    const SoundTrack& track = recipe.tracks[i];
    auto& notes = plan.notes[i];
    const size_t once = notes.size();
    // A track of 4 beats in a loop of 10 is copied to beats 4 and 8, and what begins at 10 or
    // later is removed below. A track with notes takes more than 0 beats, so `start` advances.
    for (double start = beats[i]; recipe.loop && once > 0 && start < longest; start += beats[i]) {
      if (notes.size() > kMostNotes) throw FormatError("A sound repeats a track too often.");
      for (size_t k = 0; k < once; ++k) {
        notes.push_back(notes[k]);
        notes.back().start += start;
      }
    }
    std::erase_if(notes, [longest](const SoundNote& note) { return note.start >= longest; });
    double last = 0;
    for (const SoundNote& note : notes) {
      last = std::max(last, note.start * plan.beat + SoundingTime(track, static_cast<float>(note.length) * plan.beat));
    }
    end = std::max(end, last + EchoSeconds(track.echo, plan.beat) + (track.reverb > 0 ? recipe.reverbTime : 0));
  }
  if (!(end <= 2 * kLongest)) throw FormatError("A sound rings on for too long.");
  plan.end = static_cast<size_t>(std::ceil(end * kRate));
  // A loop or a given length is kept to the moment; otherwise the sound lasts until everything has
  // rung out.
  plan.length =
      recipe.loop || recipe.length > 0 ? static_cast<size_t>(std::llround(longest * plan.beat * kRate)) : plan.end;
  if (plan.length == 0) throw FormatError("A sound has no notes.");
  return plan;
}

// What rings on after the end is heard at the beginning, as in every later round.
void Wrap(Line& line, size_t length) {
  // The remainder also folds tails longer than one round: with a length of 100, 250 lands on 50.
  // The length can't be 0 here, as MakePlan refuses that.
  for (size_t i = length; i < line.size(); ++i) line[i % length] += line[i];
}

}  // namespace

int64_t SynthesizedLength(const SoundRecipe& recipe) { return static_cast<int64_t>(MakePlan(recipe).length); }

SoundSamples Synthesize(const SoundRecipe& recipe) {
  const Plan plan = MakePlan(recipe);
  const size_t size = std::max(plan.length, plan.end);
  Line left(size), right(size), reverb;
  for (size_t i = 0; i < recipe.tracks.size(); ++i) {
    const SoundTrack& track = recipe.tracks[i];
    Line line(size);
    for (const SoundNote& note : plan.notes[i]) AddNote(track, note, plan.beat, line);
    // Drive comes before echo, since bending the repeats together with the sound would distort
    // their mix.
    if (track.drive > 0) AddDrive(track.drive, line);
    AddEcho(track.echo, plan.beat, line);
    // The squares of both shares add up to 1, so the power stays the same across the pan; in the
    // middle both are about 0.71.
    const float angle = (std::clamp(track.pan, -1.0f, 1.0f) + 1) * kPi / 4;
    const float toLeft = std::cos(angle) * track.volume, toRight = std::sin(angle) * track.volume;
    for (size_t k = 0; k < size; ++k) {
      left[k] += line[k] * toLeft;
      right[k] += line[k] * toRight;
    }
    if (track.reverb > 0 && recipe.reverbTime > 0) {
      reverb.resize(size);
      for (size_t k = 0; k < size; ++k) reverb[k] += line[k] * track.volume * track.reverb;
    }
  }
  // Comes before the wrapping, so that the reverb's tail goes around as well.
  if (!reverb.empty()) AddReverb(reverb, recipe.reverbTime, left, right);
  if (recipe.loop) {
    Wrap(left, plan.length);
    Wrap(right, plan.length);
  } else {
    // A sound cut at its length would click, so its last 5 ms go down to 0 at the final moment.
    const size_t fade = std::min(plan.length, static_cast<size_t>(kFadeOut * kRate));
    for (size_t i = 0; i < fade; ++i) {
      const float gain = static_cast<float>(i) / static_cast<float>(fade);
      left[plan.length - 1 - i] *= gain;
      right[plan.length - 1 - i] *= gain;
    }
  }

  float highest = 0;
  bool stereo = false;
  for (size_t i = 0; i < plan.length; ++i) {
    highest = std::max({highest, std::abs(left[i]), std::abs(right[i])});
    stereo = stereo || std::abs(left[i] - right[i]) > 1e-6f;
  }
  // Track volumes matter only relative to each other, as the loudest moment is brought to the
  // peak. The limit to 1 keeps samples within 16 bits, and silence gets gain 0 instead of a
  // division by 0.
  const float gain = highest > 0 ? Clamp01(recipe.peak) * 32767 / highest : 0;
  SoundSamples samples{stereo ? 2 : 1, kSynthesizerRate, {}};
  samples.data.reserve(plan.length * static_cast<size_t>(samples.channels));
  for (size_t i = 0; i < plan.length; ++i) {
    samples.data.push_back(static_cast<int16_t>(std::lround(left[i] * gain)));
    if (stereo) samples.data.push_back(static_cast<int16_t>(std::lround(right[i] * gain)));
  }
  return samples;
}

}  // namespace engine
