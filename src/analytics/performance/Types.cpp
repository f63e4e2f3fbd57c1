/*
 * Makes the tracker, its configuration and the two concrete displays known to the type registry.
 */
#include "analytics/performance/GamePerformanceTracker.h"
#include "analytics/performance/PerformanceDisplays.h"

namespace vantor {

void RegisterAnalyticsPerformanceTypes() {
  engine::TypeRegistry::Current().Add<GamePerformanceTracker, GamePerformanceTrackerConfig, CPUDisplay, RAMDisplay>();
}

}  // namespace vantor
