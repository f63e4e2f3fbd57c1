#include "framework/analytics/Types.h"

#include "engine/types/Type.h"
#include "framework/analytics/AnalyticsService.h"

void Zelkor::RegisterAnalyticsTypes() { engine::TypeRegistry::Current().Add<Analytics::AnalyticsService>(); }
