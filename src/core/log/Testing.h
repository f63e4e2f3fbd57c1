#pragma once

#include "core/log/ZelLogger.h"

namespace vantor {

// Tests see messages below an error too, once the content is there.
inline void LogEverything() {
  ZelLoggerSettings::Instance().productionOverrideLevel = static_cast<ProdLogSeverityWithEmitterLevel>(-1);
}

}  // namespace vantor
