/*
 * Evaluates values over time as cubic pieces between sorted keys, and reads and writes them as
 * JSON. Evaluate first brings a time outside the keys back among them with WrapTime, then finds
 * the two keys around it and blends their values and tangents. Read accepts several short
 * spellings and turns each into plain keys; those without tangents get calm ones from their
 * neighbours. Write puts out the finished keys with both tangents, so nothing has to be worked out
 * again.
 */
#include "engine/motion/AnimationCurve.h"

#include <algorithm>
#include <cmath>

#include "engine/types/Json.h"

namespace engine {

double WrapTime(double time, double begin, double end, WrapMode mode) {
  const double length = end - begin;
  if (length <= 0) return begin;
  if (mode == WrapMode::Once || mode == WrapMode::Clamp) return std::clamp(time, begin, end);
  // From 1 to 2 in PingPong, 0.8 lies in cycle -1 at 0.8 and runs back, which gives 1.2. fmod
  // keeps the sign of a negative cycle, hence the test against 0 and not 1.
  const double cycle = std::floor((time - begin) / length), at = time - begin - cycle * length;
  const bool back = mode == WrapMode::PingPong && std::fmod(cycle, 2) != 0;
  return back ? end - at : begin + at;
}

namespace {

float Slope(const Keyframe& a, const Keyframe& b) {
  // Two keys at one time make a jump, whose slope counts as 0 instead of dividing by zero.
  return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
}

// Tangents with which the curve doesn't pass beyond its keys: flat where it turns back, else the harmonic mean.
float CalmTangent(const std::vector<Keyframe>& keys, size_t index) {
  if (keys.size() < 2) return 0;
  if (index == 0) return Slope(keys[0], keys[1]);
  const float before = Slope(keys[index - 1], keys[index]);
  if (index + 1 == keys.size()) return before;
  const float after = Slope(keys[index], keys[index + 1]);
  // Slopes of 1 and 3 give 1.5, nearer the flatter one. With opposite signs or a 0 the tangent is
  // flat, which also keeps the divisor from being 0.
  return before * after > 0 ? 2 * before * after / (before + after) : 0;
}

}  // namespace

AnimationCurve::AnimationCurve(std::vector<Keyframe> keys) { SetKeys(std::move(keys)); }

AnimationCurve AnimationCurve::Constant(float value) { return AnimationCurve({{0, value, 0, 0}}); }

AnimationCurve AnimationCurve::Linear(float fromTime, float from, float toTime, float to) {
  const float slope = Slope({fromTime, from}, {toTime, to});
  return AnimationCurve({{fromTime, from, slope, slope}, {toTime, to, slope, slope}});
}

AnimationCurve AnimationCurve::EaseInOut(float fromTime, float from, float toTime, float to) {
  return AnimationCurve({{fromTime, from, 0, 0}, {toTime, to, 0, 0}});
}

void AnimationCurve::SetKeys(std::vector<Keyframe> keys) {
  _keys = std::move(keys);
  // Stable, so that of two keys at one time the one given later stays later; Evaluate starts the
  // next piece from it.
  std::stable_sort(_keys.begin(), _keys.end(), [](const Keyframe& a, const Keyframe& b) { return a.time < b.time; });
}

void AnimationCurve::SmoothTangents(size_t index, float weight) {
  if (index >= _keys.size() || _keys.size() < 2) return;
  Keyframe& key = _keys[index];
  const bool first = index == 0, last = index + 1 == _keys.size();
  // An end key has one neighbour and takes that slope for both sides, whatever the weight.
  const float before = Slope(first ? key : _keys[index - 1], first ? _keys[1] : key);
  const float after = last ? before : Slope(key, _keys[index + 1]);
  key.inTangent = key.outTangent = Lerp(before, after, (weight + 1) / 2);
}

float AnimationCurve::Evaluate(float time) const {
  if (_keys.empty()) return 0;
  const float begin = _keys.front().time, end = _keys.back().time;
  if (time < begin || time > end) {
    time = static_cast<float>(WrapTime(time, begin, end, time < begin ? before : after));
  }
  const auto next =
      std::upper_bound(_keys.begin(), _keys.end(), time, [](float at, const Keyframe& key) { return at < key.time; });
  if (next == _keys.begin()) return next->value;
  if (next == _keys.end()) return _keys.back().value;
  const Keyframe &a = next[-1], &b = *next;
  // Holds until just before `b`: at the time of `b` itself, upper_bound has moved on to the next
  // piece.
  if (!std::isfinite(a.outTangent) || !std::isfinite(b.inTangent)) return a.value;
  const float width = b.time - a.time, t = (time - a.time) / width;
  const float t2 = t * t, t3 = t2 * t, toB = 3 * t2 - 2 * t3;
  // The tangents are per second while t runs from 0 to 1, so they are scaled by the width. From 0
  // to 1 with flat tangents, t = 0.25 gives 3 * 0.0625 - 2 * 0.015625 = 0.15625.
  return a.value + (b.value - a.value) * toB + width * ((t3 - 2 * t2 + t) * a.outTangent + (t3 - t2) * b.inTangent);
}

// --- as data ---

bool ValueTypeFor<AnimationCurve>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  // When the result is false the curve stays as it was, since it is assigned after the keys have
  // passed their checks.
  auto& curve = *static_cast<AnimationCurve*>(value);
  const auto wrong = [&](const JsonValue& at) {
    context.Problem(at, "This is no curve.");
    return false;
  };
  if (const auto constant = from.Double()) {
    curve = AnimationCurve::Constant(static_cast<float>(*constant));
    return true;
  }
  if (const auto name = from.Text()) {
    if (*name != "Linear" && *name != "EaseInOut") return wrong(from);
    curve = *name == "Linear" ? AnimationCurve::Linear() : AnimationCurve::EaseInOut();
    return true;
  }
  const JsonValue list = from.IsObject() ? from["keys"] : from;
  if (!list.IsArray()) return wrong(from);
  constexpr float kHold = std::numeric_limits<float>::infinity();
  std::vector<Keyframe> keys;
  std::vector<bool> calm;  // keys without tangents of their own
  for (const JsonValue key : list) {
    const auto number = [&](size_t index) {
      return key[index].IsNull() ? kHold : static_cast<float>(key[index].Double().value_or(0));
    };
    if (!key.IsArray() || !key[0].IsNumber() || !key[1].IsNumber() || key.Size() > 4) return wrong(key);
    if (!keys.empty() && number(0) < keys.back().time) {
      context.Problem(key, "The keys of a curve come in the order of their times.");
      return false;
    }
    // A single tangent serves both sides: [0, 0, 5] has 5 coming in and going out.
    const float in = key.Size() > 2 ? number(2) : 0;
    keys.push_back({number(0), number(1), in, key.Size() > 3 ? number(3) : in});
    calm.push_back(key.Size() == 2);
  }
  // Waits until the list is complete, since a calm tangent needs the key after it too.
  for (size_t i = 0; i < keys.size(); ++i) {
    if (calm[i]) keys[i].inTangent = keys[i].outTangent = CalmTangent(keys, i);
  }
  // The new curve has Clamp on both sides, so a mode that the data doesn't name isn't left over
  // from the old value.
  curve = AnimationCurve(std::move(keys));
  for (const auto& [name, mode] : {std::pair("before", &curve.before), std::pair("after", &curve.after)}) {
    if (from[name].Exists()) TypeOf<WrapMode>().Read(mode, from[name], context);
  }
  return true;
}

void ValueTypeFor<AnimationCurve>::Write(const void* value, JsonWriter& to) const {
  const auto& curve = *static_cast<const AnimationCurve*>(value);
  const bool plain = curve.before == WrapMode::Clamp && curve.after == WrapMode::Clamp;
  if (!plain) {
    to.BeginObject();
    to.Key("keys");
  }
  to.BeginArray();
  for (const Keyframe& key : curve.Keys()) {
    to.BeginArray();
    for (const float number : {key.time, key.value, key.inTangent, key.outTangent}) to.Float(number);
    to.EndArray();
  }
  to.EndArray();
  if (plain) return;
  for (const auto& [name, mode] : {std::pair("before", curve.before), std::pair("after", curve.after)}) {
    to.Key(name);
    to.Text(EnumText(mode));
  }
  to.EndObject();
}

}  // namespace engine
