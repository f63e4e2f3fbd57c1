#pragma once

#include "engine/base/Subscription.h"

namespace vantor {

// Takes all touches of the game's screens, and the back key, until the result goes. Ads lie above it and can still be
// touched.
[[nodiscard]] engine::Subscription ShieldFromTouches();

}  // namespace vantor
