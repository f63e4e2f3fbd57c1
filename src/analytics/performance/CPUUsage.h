#pragma once

#include "engine/types/Enum.h"

namespace vantor {

ENGINE_ENUM(CPUUsageRange, LOW, MEDIUM, HIGH);

// One sample of the processor's load.
class CPUUsage {
 public:
  explicit CPUUsage(float percent = 0);  // -1 when it couldn't be measured, of which the log is told
  float Percent() const { return _percent; }
  CPUUsageRange UsageRange() const;

 private:
  float _percent;
};

}  // namespace vantor
