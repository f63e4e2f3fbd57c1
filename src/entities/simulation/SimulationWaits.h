#pragma once

#include <utility>

#include "engine/base/Waits.h"
#include "entities/simulation/SimulationService.h"

namespace vantor {

// Waits for seconds of the simulation, and until the next frame at least.
inline engine::UntilAwaiter SimulationSeconds(double seconds) {
  return engine::Until([end = SimulationService::Now() + seconds - 1e-4, hasWaited = false]() mutable {
    return std::exchange(hasWaited, true) && SimulationService::Now() >= end;
  });
}

}  // namespace vantor
