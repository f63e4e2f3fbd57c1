#pragma once

#include "engine/base/Task.h"

namespace vantor {

// What the device has, and what this program takes of it.
struct SystemPerformance {
  static int CoreNumber();
  static float TotalRam();  // MB
  // Measured now; none when that fails.
  static engine::Task<std::optional<float>> GetCpuUsage();  // percent, or -1
  static engine::Task<std::optional<float>> GetRamUsage();  // MB
};

}  // namespace vantor
