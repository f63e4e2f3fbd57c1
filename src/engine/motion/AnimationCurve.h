#pragma once

#include <vector>

#include "engine/types/ValueTypes.h"

namespace engine {

// What comes before the first and after the last moment. Clamp holds the value that is there; Once is the same for
// values, and ends what plays.
ENGINE_ENUM(WrapMode, Once, Loop, PingPong, Clamp);

// The time between `begin` and `end` that stands for any time.
double WrapTime(double time, double begin, double end, WrapMode mode);

struct Keyframe {
  float time = 0, value = 0;
  // Slopes on both sides, in values a second. An infinite one holds the value of the key before until the next.
  float inTangent = 0, outTangent = 0;
  friend bool operator==(const Keyframe&, const Keyframe&) = default;
};

// A value over time, smooth between its keys. Without keys it is 0 everywhere. In data it is
//
//   "Linear" or "EaseInOut"                    from 0 to 1 in one second
//   0.5                                        the same value always
//   [[0, 0], [0.2, 1.1], [0.3, 1]]             keys of time and value, joined without passing beyond them
//   [[0, 0, 5], [1, 1, 0, 0]]                  also with a tangent, or the incoming and the outgoing one; null holds
//   {"keys": [...], "before": "Loop", "after": "PingPong"}
class AnimationCurve {
 public:
  AnimationCurve() = default;
  explicit AnimationCurve(std::vector<Keyframe> keys);

  static AnimationCurve Constant(float value);
  static AnimationCurve Linear(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);
  static AnimationCurve EaseInOut(float fromTime = 0, float from = 0, float toTime = 1, float to = 1);

  float Evaluate(float time) const;
  bool IsEmpty() const noexcept { return _keys.empty(); }
  float EndTime() const noexcept { return _keys.empty() ? 0 : _keys.back().time; }

  // In the order of their times.
  const std::vector<Keyframe>& Keys() const noexcept { return _keys; }
  void SetKeys(std::vector<Keyframe> keys);
  // Gives a key, or all, the mean slope of its two sides; a weight towards -1 or 1 prefers the incoming or outgoing
  // one.
  void SmoothTangents(size_t index, float weight = 0);
  void SmoothTangents() {
    for (size_t i = 0; i < _keys.size(); ++i) SmoothTangents(i);
  }

  WrapMode before = WrapMode::Clamp, after = WrapMode::Clamp;
  friend bool operator==(const AnimationCurve&, const AnimationCurve&) = default;

 private:
  std::vector<Keyframe> _keys;
};

template <>
struct ValueTypeFor<AnimationCurve> : PlainType<AnimationCurve> {
  std::string Name() const override { return "curve"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
};

}  // namespace engine
