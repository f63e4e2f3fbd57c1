#pragma once

#include "engine/content/DataAsset.h"
#include "engine/motion/AnimationCurve.h"

namespace engine {

// One property of one object over time.
struct ClipTrack {
  static void Describe(TypeBuilder& type);
  std::string path;       // names from the object that plays the clip, such as "Panel/Title"; empty for itself
  std::string component;  // the class that has the property; empty for the first of the object that does
  // As its class describes it. "position.x" is one number of it, "scale" gets the same everywhere; the numbers of a
  // rotation are Euler angles in degrees.
  std::string property;
  AnimationCurve curve;
};

// Calls an operation of an object or its components.
struct ClipEvent {
  static void Describe(TypeBuilder& type);
  float time = 0;
  std::string path, operation;
  std::string argument;  // as text, for an operation that takes one
};

// An authored movement: a file Name.clip.json.
//
//   {"tracks": [{"property": "scale", "curve": [[0, 0.5], [0.2, 1.1], [0.3, 1]]},
//               {"path": "Title", "property": "color.a", "curve": [[0, 0], [0.3, 1]]}],
//    "events": [{"time": 0.3, "operation": "Shown"}]}
class AnimationClip : public DataAsset {
 public:
  static void Describe(TypeBuilder& type);

  float length = 0;                // seconds; 0 goes to the last key or event
  WrapMode wrap = WrapMode::Once;  // for clip players; Clamp holds the end and goes on playing
  std::vector<ClipTrack> tracks;
  std::vector<ClipEvent> events;  // in the order of their times

  float Length() const;
  // The time in the clip that stands for any time.
  float TimeAt(double time, WrapMode mode) const { return static_cast<float>(WrapTime(time, 0, Length(), mode)); }
  // Calls the events after one time, or from it on, up to another, forwards or back. Mistakes are logged.
  void CallEvents(Transform& root, double from, double to, WrapMode mode, bool withFirst) const;
};

}  // namespace engine
