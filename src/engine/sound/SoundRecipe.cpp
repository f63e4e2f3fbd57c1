/*
 * Turns a track's text of steps into notes with start, length, frequency and volume, and lists the
 * fields of the recipe types by name. ReadNotes makes a reader for a single use: it joins the
 * lines and walks through them with one position, while a count of steps serves as the clock.
 * Steps and Repeat call each other for brackets, and Step hands whatever isn't a hold or a silence
 * to Chord. Malformed text ends in a FormatError that names the track.
 */
#include "engine/sound/SoundRecipe.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

#include "engine/base/Error.h"
#include "engine/types/Describe.h"

namespace engine {

void SoundOscillator::Describe(TypeBuilder& type) {
  type.Class<SoundOscillator>()
      .Field("wave", &SoundOscillator::wave)
      .Field("pitch", &SoundOscillator::pitch)
      .Field("volume", &SoundOscillator::volume)
      .Field("decay", &SoundOscillator::decay)
      .Field("width", &SoundOscillator::width);
}

void SoundFilter::Describe(TypeBuilder& type) {
  type.Class<SoundFilter>()
      .Field("kind", &SoundFilter::kind)
      .Field("from", &SoundFilter::from)
      .Field("to", &SoundFilter::to)
      .Field("time", &SoundFilter::time)
      .Field("resonance", &SoundFilter::resonance);
}

void SoundEcho::Describe(TypeBuilder& type) {
  type.Class<SoundEcho>()
      .Field("time", &SoundEcho::time)
      .Field("feedback", &SoundEcho::feedback)
      .Field("volume", &SoundEcho::volume);
}

void SoundTrack::Describe(TypeBuilder& type) {
  type.Class<SoundTrack>()
      .Field("name", &SoundTrack::name)
      .Field("notes", &SoundTrack::notes)
      .Field("step", &SoundTrack::step)
      .Field("volume", &SoundTrack::volume)
      .Field("pan", &SoundTrack::pan)
      .Field("reverb", &SoundTrack::reverb)
      .Field("oscillators", &SoundTrack::oscillators)
      .Field("attack", &SoundTrack::attack)
      .Field("decay", &SoundTrack::decay)
      .Field("sustain", &SoundTrack::sustain)
      .Field("release", &SoundTrack::release)
      .Field("slide", &SoundTrack::slide)
      .Field("slideTime", &SoundTrack::slideTime)
      .Field("drive", &SoundTrack::drive)
      .Field("filter", &SoundTrack::filter)
      .Field("echo", &SoundTrack::echo);
}

void SoundRecipe::Describe(TypeBuilder& type) {
  type.Class<SoundRecipe>()
      .Field("tempo", &SoundRecipe::tempo)
      .Field("length", &SoundRecipe::length)
      .Field("loop", &SoundRecipe::loop)
      .Field("peak", &SoundRecipe::peak)
      .Field("reverbTime", &SoundRecipe::reverbTime)
      .Field("tracks", &SoundRecipe::tracks);
}

namespace {

constexpr size_t kMostNotes = 100'000;
// Steps and Repeat recurse once for each open bracket, so this bounds the stack that a text can
// use.
constexpr int kMostBrackets = 8;

// Reads the steps of a track.
class NoteReader {
 public:
  explicit NoteReader(const SoundTrack& track) : _track(track) {
    // The blank ends the last step of a line, so that it doesn't grow together with the first step
    // of the next.
    for (const std::string& line : track.notes) _text += line + ' ';
  }

  std::vector<SoundNote> Read(double& beats) {
    // Written this way around, the test refuses NaN too.
    if (!(_track.step > 0)) Refuse("a step of no length");
    Steps(0);
    // At depth 0 nothing waits for a ']', so text left over here begins with one.
    if (_at < _text.size()) Refuse("a bracket that closes nothing");
    beats = static_cast<double>(_steps) * _track.step;
    return std::move(_notes);
  }

 private:
  [[noreturn]] void Refuse(std::string_view what) const {
    throw FormatError(fmt::format("Track \"{}\" has {}.", _track.name, what));
  }

  void Steps(int depth) {
    while (_at < _text.size() && _text[_at] != ']') {
      if (_text[_at] == ' ' || _text[_at] == '|') {
        ++_at;
      } else if (_text[_at] == '[') {
        Repeat(depth + 1);
      } else {
        const size_t end = _text.find_first_of(" |[]", _at);
        Step(std::string_view(_text).substr(_at, end - _at));
        _at = end;
      }
      // Steps are limited as well, because silences and holds add no notes but brackets multiply
      // them just the same.
      if (_notes.size() > kMostNotes || _steps > kMostNotes) Refuse("too many notes");
    }
  }

  // Reads the bracket's text again for each round, as if it were written out. The count stands
  // behind the bracket and is known only after the first round: with [C4 .]*3, `times` is 1 until
  // the first ']' is passed, then 3, and two more rounds follow. Each round leaves the position
  // behind the count.
  void Repeat(int depth) {
    if (depth > kMostBrackets) Refuse("too many brackets inside each other");
    const size_t begin = ++_at;
    int times = 1;
    for (int i = 0; i < times; ++i) {
      _at = begin;
      Steps(depth);
      if (_at == _text.size()) Refuse("a bracket that isn't closed");
      ++_at;
      if (_text[_at] != '*') continue;
      const char* end = _text.data() + _text.size();
      const auto [rest, error] = std::from_chars(_text.data() + _at + 1, end, times);
      if (error != std::errc() || times < 1) Refuse("a bracket with a wrong number of times");
      _at = static_cast<size_t>(rest - _text.data());
    }
  }

  void Step(std::string_view text) {
    if (text == "-") {
      // Lengthens all notes of the latest chord. After a silence, or at the beginning, _chord is 0
      // and the step only passes time.
      for (size_t i = _notes.size() - _chord; i < _notes.size(); ++i) _notes[i].length += _track.step;
    } else if (text == ".") {
      _chord = 0;
    } else {
      Chord(text);
    }
    ++_steps;
  }

  // Notes of a chord share start, length and volume: C4+E4:60 adds two notes at volume 0.6 and
  // leaves _chord at 2.
  void Chord(std::string_view text) {
    float volume = 1;
    if (const size_t colon = text.find(':'); colon != std::string_view::npos) {
      volume = Number(text.substr(colon + 1), text) / 100;
      text = text.substr(0, colon);
    }
    _chord = 0;
    // With <= an empty last piece is looked at too, so Frequency refuses C4+ instead of letting it
    // pass as C4.
    for (size_t begin = 0; begin <= text.size(); ++_chord) {
      const size_t end = std::min(text.find('+', begin), text.size());
      const float frequency = Frequency(text.substr(begin, end - begin));
      _notes.push_back({static_cast<double>(_steps) * _track.step, _track.step, frequency, volume});
      begin = end + 1;
    }
  }

  float Number(std::string_view text, std::string_view where) const {
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be a number: 4x fails, as do negative values and NaN.
    if (error != std::errc() || end != text.data() + text.size() || !(number >= 0)) Refuse(Unknown(where));
    return number;
  }
  static std::string Unknown(std::string_view text) { return fmt::format("the unknown note \"{}\"", text); }

  float Frequency(std::string_view text) const {
    static constexpr int kSemitones[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G above C
    if (text == "x") text = "C4";
    if (text.empty()) Refuse(Unknown(text));
    if (text[0] < 'A' || text[0] > 'G') return Number(text, text);
    int semitone = kSemitones[text[0] - 'A'];
    size_t i = 1;
    for (; i < text.size() && (text[i] == '#' || text[i] == 'b'); ++i) semitone += text[i] == '#' ? 1 : -1;
    const float octave = Number(text.substr(i), text);
    // A4 is 440 Hz and 9 semitones above C4. Bb2 has 11 - 1 = 10 semitones and octave 2, so it is
    // 440 * 2^(-2 + 1/12), about 116.5 Hz.
    return 440 * std::exp2((octave - 4) + static_cast<float>(semitone - 9) / 12);
  }

  const SoundTrack& _track;
  std::string _text;
  size_t _at = 0;
  size_t _steps = 0;
  size_t _chord = 0;  // how many notes at the end of the list sound now
  std::vector<SoundNote> _notes;
};

}  // namespace

std::vector<SoundNote> ReadNotes(const SoundTrack& track, double& beats) { return NoteReader(track).Read(beats); }

}  // namespace engine
