/*
 * Turns a share of time into a share of the way along a chosen curve. The type's number is the
 * index into kCurves, so the table and the enum must keep the same order and grow together. The
 * overloads build on each other: the one with two ends calls the one with a param, which divides
 * by the duration and calls the one with a type.
 */
#include "core/motion/Interpolation.h"

#include <cmath>
#include <iterator>

#include "engine/base/Math.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
// The widths add up to 1.03, and half of the first is skipped, so the last bounce ends at 0.86 and
// the curve stays at 1 from there.
constexpr float kBounceWidths[] = {0.34f, 0.34f, 0.2f, 0.15f};
constexpr float kBounceHeights[] = {1, 0.26f, 0.11f, 0.03f};

float Lin(float t) { return t; }
float Sin(float t) { return std::sin(t * kPi / 2); }
float SinOut(float t) { return Sin(t); }
float Cos(float t) { return 1 - std::cos(t * kPi / 2); }
float Exp(float t) { return t * t; }
float Smooth(float t) { return Cos(t); }
float Smoother(float t) { return t * t * t * (t * (6 * t - 15) + 10); }

float Boing(float t) {
  // Beyond 1 the power below would have a negative base with a broken exponent, which gives NaN.
  const float c = engine::Clamp01(t);
  const float s = std::sin(static_cast<float>(2.5 * c * c * c + 0.2) * c * kPi);
  return ((1 - c) * 1.2f + 1) * (c + std::pow(1 - c, 2.2f) * s);
}

float Circle(float t) {
  t = engine::Clamp01(t);  // there is no circle beyond
  if (t <= 0.5f) return (1 - std::sqrt(1 - 4 * t * t)) / 2;
  return (std::sqrt(1 - 4 * (t - 1) * (t - 1)) + 1) / 2;
}
float CircleOut(float t) { return std::log(t); }

float Swing(float t) {
  // Each half is a cubic of its own, with u from 0 to 1 and then from -1 to 0. At 0.25, u is 0.5
  // and the result 0.25 * (2 - 3) / 2 = -0.125, a swing back before the start.
  const float u = t <= 0.5f ? 2 * t : 2 * (t - 1);
  return t <= 0.5f ? u * u * (4 * u - 3) / 2 : u * u * (4 * u + 3) / 2 + 1;
}
// A higher rate overshoots further: halfway, a rate of 2 gives 1.125 and a rate of 4 gives 1.375.
float SwingOut(float t, float rate = 2) {
  const float s = t - 1;
  return s * s * ((rate + 1) * s + rate) + 1;
}
float SwingIn(float t) { return 1 - SwingOut(t); }
float Swing4Out(float t) { return SwingOut(t, 4); }
float Swing6Out(float t) { return SwingOut(t, 6); }
float Swing8Out(float t) { return SwingOut(t, 8); }

float BounceOut(float t) {
  if (t == 1) return 1;
  float at = t + kBounceWidths[0] / 2;  // begins in the middle of the first bounce
  size_t i = 0;
  while (i < std::size(kBounceWidths) && at > kBounceWidths[i]) at -= kBounceWidths[i++];
  if (i == std::size(kBounceWidths)) return 1;
  // For t = 0.34, at is 0.51, less the first width 0.17, the middle of the second bounce: u = 0.5
  // and the result is 1 - 0.26 = 0.74.
  const float u = at / kBounceWidths[i];
  return 1 - 4 * kBounceHeights[i] * u * (1 - u);
}

float Exp10Out(float t) {
  // This is 2 to the power of -10, what the exponential still has left at t = 1. Taking it off and
  // rescaling makes the curve end at exactly 1.
  constexpr float kEnd = 1 / 1024.0f;
  return 1 - (static_cast<float>(std::exp2(-10.0 * t)) - kEnd) / (1 - kEnd);
}

// By the numbers of their types.
constexpr float (*kCurves[])(float) = {
    Lin,
    Sin,
    Cos,
    Exp,
    Smooth,
    Smoother,
    Boing,
    Circle,
    Swing,
    SwingIn,
    [](float t) { return SwingOut(t); },
    BounceOut,
    CircleOut,
    Exp10Out,
    Swing4Out,
    SinOut,
    Swing8Out,
    Swing6Out,
};

}  // namespace

void InterpolationParam::Describe(engine::TypeBuilder& type) {
  type.Class<InterpolationParam>("Zelkor.Extensions.Interpolation.InterpolationParam")
      .Field("duration", &InterpolationParam::duration)
      .Field("type", &InterpolationParam::type);
}

float Interpolate(InterpolationType interpolationType, float t) {
  // A negative number would become a huge index, so it too falls back to the plain t.
  const auto index = static_cast<size_t>(interpolationType);
  return index < std::size(kCurves) ? kCurves[index](t) : t;
}
float Interpolate(const InterpolationParam& param, float t) {
  // What takes no time is at its end.
  return Interpolate(param.type, param.duration != 0 ? t / param.duration : 1);
}
float Interpolate(float t, float from, float to, const InterpolationParam& param) {
  // Lerp limits the share to between 0 and 1, so the overshoot of curves such as SWING and BOING
  // is cut off here.
  return engine::Lerp(from, to, Interpolate(param, t));
}

}  // namespace vantor
