/*
 * Enters the classes of the partner integrations in the current type registry with a single call.
 * Add needs the complete definition of each class, so a new entry in the list also needs its
 * header here.
 */
#include "analytics/partners/AdjustAnalyticsConfig.h"
#include "analytics/partners/AdjustProvider.h"
#include "analytics/partners/AdjustUserIdLinker.h"
#include "analytics/partners/AttributionManager.h"
#include "analytics/partners/CrashlyticsService.h"
#include "analytics/partners/FirebaseInitializerService.h"
#include "analytics/partners/FirebaseProvider.h"
#include "analytics/partners/GameAnalyticsProvider.h"
#include "engine/types/Type.h"

namespace vantor {

void RegisterAnalyticsPartnersTypes() {
  engine::TypeRegistry::Current()
      .Add<AdjustProvider, AdjustUserIdLinker, AdjustAnalyticsConfig, AttributionManager, FirebaseInitializerService,
           FirebaseProvider, CrashlyticsService, CrashlyticsBridgeDebug, GameAnalyticsProvider>();
}

}  // namespace vantor
