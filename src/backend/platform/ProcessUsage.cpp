/*
 * Measures the CPU load and resident memory of this process from the system's clocks and /proc.
 */
#include "backend/platform/ProcessUsage.h"

#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <thread>
#include <utility>

namespace vantor {

ProcessUsage::Moment ProcessUsage::Now() {
  timespec cpu{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &cpu);
  return {std::chrono::steady_clock::now(), static_cast<double>(cpu.tv_sec) + static_cast<double>(cpu.tv_nsec) * 1e-9};
}

double ProcessUsage::TakeCpuPercentage() {
  const Moment now = Now(), last = std::exchange(_last, now);
  const double seconds = std::chrono::duration<double>(now.time - last.time).count();
  // The core count may be reported as 0, which would break the division.
  const double cores = std::max(1u, std::thread::hardware_concurrency());
  // Two CPU seconds within one second on four cores give 50.
  return seconds > 0 ? 100 * (now.cpuSeconds - last.cpuSeconds) / (seconds * cores) : 0;
}

double ProcessUsage::ResidentMegabytes() {
  double all = 0, resident = 0;  // pages
  // If the read fails, the result is 0.
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

}  // namespace vantor
