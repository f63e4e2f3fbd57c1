/*
 * Enters three analytics classes in the type registry that is current at the time of the call.
 */
#include "analytics/inhouse/GoogleServiceAccount.h"
#include "analytics/inhouse/ZelalyticsConfig.h"
#include "analytics/inhouse/ZelalyticsProvider.h"

namespace vantor {

void RegisterAnalyticsInhouseTypes() {
  engine::TypeRegistry::Current().Add<ZelalyticsProvider, GoogleServiceAccount, ZelalyticsConfig>();
}

}  // namespace vantor
