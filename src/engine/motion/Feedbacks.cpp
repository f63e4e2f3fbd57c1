/*
 * Turns the progress of a playing feedback into an offset on a property, or raises an event once
 * at the start. The base class finds the property at the first progress, pushes it by the derived
 * class's offset times the player's intensity, and forgets it at the end, so a new target or
 * property counts from the next playing.
 */
#include "engine/motion/Feedbacks.h"

#include <cmath>

#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void DisplacingFeedback::Describe(TypeBuilder& type) {
  type.Class<DisplacingFeedback>()
      .Base<Feedback>()
      .Field("target", &DisplacingFeedback::target)
      .Field("property", &DisplacingFeedback::property)
      .Field("duration", &DisplacingFeedback::duration)
      .Field("lasting", &DisplacingFeedback::lasting);
}

void DisplacingFeedback::OnProgress(FeedbackPlayer& player, float progress) {
  // An empty target means two things: never set, so the player's own object is moved, or set once
  // and gone since, so nothing may be moved in its stead.
  _hadTarget = _hadTarget || target;
  if (_hadTarget && !target) return;  // it is gone
  if (!_place) {
    SceneObject& object = target ? *target : player.Owner();
    _place = Displacement::Of(object, property);
    if (!_place) throw ArgumentError(object.Name() + " has no property " + property + " made of numbers.", "property");
  }
  _push.Set(_place, OffsetAt(progress, *_place) * player.Intensity());
}

void DisplacingFeedback::OnEnd(FeedbackPlayer&) {
  // A lasting push stays in force until OnReset clears it; the place is dropped either way.
  if (!lasting) _push.Clear();
  _place = nullptr;
}

// --- PropertyFeedback ---

void PropertyFeedback::Describe(TypeBuilder& type) {
  type.Class<PropertyFeedback>()
      .Base<DisplacingFeedback>()
      .Field("amount", &PropertyFeedback::amount)
      .Field("curve", &PropertyFeedback::curve);
}

PropertyFeedback::PropertyFeedback()
    : DisplacingFeedback("scale"), curve({{0, 0, 5, 5}, {0.35f, 1, 0, 0}, {1, 0, 0, 0}}) {}

// --- ShakeFeedback ---

void ShakeFeedback::Describe(TypeBuilder& type) {
  type.Class<ShakeFeedback>()
      .Base<DisplacingFeedback>()
      .Field("amount", &ShakeFeedback::amount)
      .Field("frequency", &ShakeFeedback::frequency);
}

namespace {

// From -1 to 1, without a pattern that anybody sees.
float Noise(uint32_t seed) {
  seed = (seed ^ (seed >> 16)) * 0x45d9f3bu;
  seed = (seed ^ (seed >> 16)) * 0x45d9f3bu;
  // The low 16 bits give 0 to 65535, which become -1 to 1.
  return static_cast<float>((seed ^ (seed >> 16)) & 0xFFFF) / 32767.5f - 1;
}

}  // namespace

Vector4 ShakeFeedback::OffsetAt(float progress, Displacement&) {
  // Duration 0.3 and frequency 20 make 6 steps. At progress 0.25 turns is 1.5, so last is 1, part
  // and blend are 0.5, and the fade leaves 0.75 of the result.
  const float turns = progress * duration * frequency, last = std::floor(turns), part = turns - last;
  const float blend = part * part * (3 - 2 * part);
  const auto at = [&](uint32_t axis) {
    // Seed + 1 is the seed from which the next step starts, so steps join without a jump. Axes and
    // playings lie 1024 seeds apart to keep their noise different.
    const uint32_t seed = (_seed * 4 + axis) * 1024 + static_cast<uint32_t>(last);
    const float from = last > 0 ? Noise(seed) : 0;  // it begins at rest
    return (from + (Noise(seed + 1) - from) * blend) * (1 - progress);
  };
  return {amount.x * at(0), amount.y * at(1), amount.z * at(2), amount.w * at(3)};
}

// --- ColorFeedback ---

void ColorFeedback::Describe(TypeBuilder& type) {
  type.Class<ColorFeedback>()
      .Base<DisplacingFeedback>()
      .Field("color", &ColorFeedback::color)
      .Field("curve", &ColorFeedback::curve);
}

ColorFeedback::ColorFeedback() : DisplacingFeedback("color"), curve(AnimationCurve::Linear(0, 1, 1, 0)) {}

Vector4 ColorFeedback::OffsetAt(float progress, Displacement& place) {
  // Measured from the rest, so that a curve value of 1 lands on the colour: from 0.2 to 1 the
  // offset is 0.8, and 0.4 at half the curve.
  return (Vector4{color.r, color.g, color.b, color.a} - place.Rest()) * curve.Evaluate(progress);
}

// --- EventFeedback ---

void EventFeedback::Describe(TypeBuilder& type) {
  type.Class<EventFeedback>().Base<Feedback>().Field("played", &EventFeedback::played);
}

void EventFeedback::OnPlay(FeedbackPlayer& player) { played.Raise(player.Intensity()); }

}  // namespace engine
