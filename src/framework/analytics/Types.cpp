/*
 * Adds the analytics service to the type registry.
 */
#include "engine/types/Type.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

void RegisterFrameworkAnalyticsTypes() { engine::TypeRegistry::Current().Add<AnalyticsService>(); }

}  // namespace vantor
