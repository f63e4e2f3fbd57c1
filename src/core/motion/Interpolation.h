#pragma once

#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

// Curves from 0 to 1, by names that data uses.
namespace vantor {

ENGINE_ENUM(InterpolationType, LIN, SIN, COS, EXP, SMOOTH, SMOOTHER, BOING, CIRCLE, SWING, SWING_IN, SWING_OUT,
            BOUNCE_OUT, CIRCLE_OUT, EXP_10_OUT, SWING_4_OUT, SIN_OUT, SWING_8_OUT, SWING_6_OUT);

struct InterpolationParam {
  static void Describe(engine::TypeBuilder& type);
  float duration = 0.1f;  // seconds
  InterpolationType type = InterpolationType::EXP;
};

float Interpolate(InterpolationType interpolationType, float t);
// At a time in seconds.
float Interpolate(const InterpolationParam& param, float t);
// The same between two values, and never beyond them.
float Interpolate(float t, float from, float to, const InterpolationParam& param);

}  // namespace vantor
