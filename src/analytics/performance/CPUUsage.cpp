/*
 * Logs a failed measurement when the sample is made, and sorts a load into its range.
 */
#include "analytics/performance/CPUUsage.h"

#include "core/log/ZelLog.h"

namespace vantor {

CPUUsage::CPUUsage(float percent) : _percent(percent) {
  if (percent == -1) ZelLog::Error("Failed to retrieve cpu usage");
}

// A bound belongs to the range above it: 15 is MEDIUM, 25 is HIGH.
CPUUsageRange CPUUsage::UsageRange() const {
  if (_percent < 15) return CPUUsageRange::LOW;
  return _percent < 25 ? CPUUsageRange::MEDIUM : CPUUsageRange::HIGH;
}

}  // namespace vantor
