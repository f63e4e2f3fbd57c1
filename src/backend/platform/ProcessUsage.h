#pragma once

#include <chrono>

namespace vantor {

// What this program takes of the device.
class ProcessUsage {
 public:
  ProcessUsage() : _last(Now()) {}
  // Of all cores together, in percent, since it was last asked.
  double TakeCpuPercentage();
  static double ResidentMegabytes();

 private:
  struct Moment {
    std::chrono::steady_clock::time_point time;
    double cpuSeconds = 0;
  };
  static Moment Now();
  Moment _last;
};

}  // namespace vantor
