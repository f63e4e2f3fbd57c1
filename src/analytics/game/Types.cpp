/*
 * Makes the two analytics services and the conversion settings known to the current type registry.
 */
#include "analytics/game/AnalyticsBridgeService.h"
#include "analytics/game/ConversionEventsService.h"
#include "engine/types/Type.h"

namespace vantor {

void RegisterAnalyticsGameTypes() {
  engine::TypeRegistry::Current().Add<AnalyticsBridgeService, ConversionEventsService, ConversionEventsConfig>();
}

}  // namespace vantor
