#pragma once

#include "engine/types/Enum.h"

namespace engine {

// How a movement spreads over its time. In begins slowly, Out ends slowly.
ENGINE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
            InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
            InOutCirc, InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce,
            InOutBounce);

// The part of the way that is done when the part `t` of the time has passed; both run from 0 to 1. `overshoot` is how
// far Back goes beyond the ends and how wide Elastic swings, `period` the length of one swing of Elastic; 0 means the
// usual one.
float Evaluate(Ease ease, float t, float overshoot = 0, float period = 0);

}  // namespace engine
