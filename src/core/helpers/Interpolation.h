#pragma once

#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

// Curves from 0 to 1, by names that data uses.
namespace Zelkor::Extensions::Interpolation {

ENGINE_ENUM(Type, LIN, SIN, COS, EXP, SMOOTH, SMOOTHER, BOING, CIRCLE, SWING, SWING_IN, SWING_OUT, BOUNCE_OUT,
            CIRCLE_OUT, EXP_10_OUT, SWING_4_OUT, SIN_OUT, SWING_8_OUT, SWING_6_OUT);

struct InterpolationParam {
  static void Describe(engine::TypeBuilder& type);
  float duration = 0.1f;  // seconds
  Type type = Type::EXP;
};

float Lin(float t);
float Sin(float t);
float SinOut(float t);
float Cos(float t);
float Exp(float t);
float Smooth(float t);
float Smoother(float t);
float Boing(float t);
float Circle(float t);
float CircleOut(float t);  // a logarithm: it comes from below up to 0
float Swing(float t);
float SwingIn(float t);  // from 1 to 0
float SwingOut(float t, float rate = 2);
float Swing4Out(float t);
float Swing6Out(float t);
float Swing8Out(float t);
float BounceOut(float t);
float Exp10Out(float t);

// A number without a curve answers t.
float Interpolate(Type interpolationType, float t);
// At a time in seconds.
float Interpolate(const InterpolationParam& param, float t);
// The same between two values, and never beyond them.
float Lerp(float t, float from, float to, const InterpolationParam& param);

}  // namespace Zelkor::Extensions::Interpolation
