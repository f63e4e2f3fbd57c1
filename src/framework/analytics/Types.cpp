#include "framework/analytics/Types.h"

#include "engine/types/Type.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

void RegisterAnalyticsTypes() { engine::TypeRegistry::Current().Add<AnalyticsService>(); }

}  // namespace vantor
