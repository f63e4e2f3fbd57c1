#pragma once

#include <string>
#include <vector>

#include "engine/types/Enum.h"

// Sounds that are described instead of recorded. A recipe is a list of tracks; each is one instrument that plays notes.
// A click is one track with one note, a tune has a track for each instrument. Authored as JSON with these names.
namespace engine {

class TypeBuilder;

ENGINE_ENUM(SoundWave, Sine, Triangle, Saw, Square, Noise);
ENGINE_ENUM(SoundFilterKind, None, LowPass, BandPass, HighPass);

struct SoundOscillator {
  SoundWave wave = SoundWave::Sine;
  float pitch = 0;  // semitones above the note
  float volume = 1;
  float decay = 0;     // seconds in which it dies away by itself; 0 lasts as long as the note
  float width = 0.5f;  // of the pulse of a square wave, in (0, 1)

  static void Describe(TypeBuilder& type);
};

struct SoundFilter {
  SoundFilterKind kind = SoundFilterKind::None;
  float from = 1000;    // Hz, when the note begins
  float to = 0;         // Hz, after `time`; 0 stays at `from`
  float time = 0;       // seconds
  float resonance = 0;  // in [0, 1)

  static void Describe(TypeBuilder& type);
};

struct SoundEcho {
  float time = 0;  // beats between repeats; 0 means none
  float feedback = 0.4f;
  float volume = 0.4f;

  static void Describe(TypeBuilder& type);
};

struct SoundTrack {
  std::string name;  // for people
  // Steps, separated by blanks; the lines are read as one text.
  //   C4 F#3 Bb2     a note; C4+E4+G4 a chord; 880 a frequency in Hz; x a note whose pitch doesn't matter
  //   C4:60          at 60 percent of the track's volume
  //   -              the note before goes on
  //   .              silence
  //   [C4 . E4 .]*3  what stands in brackets, so many times
  //   |              nothing; it makes bars visible
  std::vector<std::string> notes{"C4"};
  float step = 1;  // beats
  float volume = 1;
  float pan = 0;     // -1 left, 1 right
  float reverb = 0;  // share that goes into the recipe's reverb

  std::vector<SoundOscillator> oscillators = {SoundOscillator()};
  // Seconds, but for sustain, the share of the volume that stays while the note is held. With sustain 0 the instrument
  // is a struck one: its note rings out over `decay`, however short the step.
  float attack = 0.002f, decay = 0.2f, sustain = 0, release = 0.05f;
  float slide = 0;  // semitones by which the note begins too high
  float slideTime = 0.05f;
  float drive = 0;  // above 0 makes it fuller and rougher
  SoundFilter filter;
  SoundEcho echo;

  static void Describe(TypeBuilder& type);
};

struct SoundRecipe {
  float tempo = 60;      // beats a minute
  float length = 0;      // beats; 0 is as long as the longest track
  bool loop = false;     // tracks repeat to the end, and what rings on there is heard at the beginning
  float peak = 0.5f;     // the highest level of the whole, 1 is full scale
  float reverbTime = 1;  // seconds
  std::vector<SoundTrack> tracks;

  static void Describe(TypeBuilder& type);
};

struct SoundNote {
  double start = 0, length = 0;  // beats
  float frequency = 0;           // Hz
  float volume = 1;
};

// The notes of a track played once, and the beats that they take. Throws FormatError.
std::vector<SoundNote> ReadNotes(const SoundTrack& track, double& beats);

}  // namespace engine
