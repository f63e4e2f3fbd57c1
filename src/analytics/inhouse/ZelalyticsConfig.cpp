/*
 * Describes the settings for batches to the type system and loads them, throwing when there are
 * none.
 */
#include "analytics/inhouse/ZelalyticsConfig.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void ZelalyticsConfig::Describe(engine::TypeBuilder& type) {
  type.Class<ZelalyticsConfig>("Zelkor.Zelalytics.ZelalyticsConfig")
      .Base<engine::DataAsset>()
      .Field("batchingIntervalInSec", &ZelalyticsConfig::batchingIntervalInSec)
      .Field("maxBatchesToKeep", &ZelalyticsConfig::maxBatchesToKeep)
      .Field("batchesToDeleteAtLimit", &ZelalyticsConfig::batchesToDeleteAtLimit);
}

engine::Ptr<ZelalyticsConfig> ZelalyticsConfig::Instance() {
  auto config = ConfigGetter::GetConfigOrCreateInEditor<ZelalyticsConfig>("ZelkorServices/Analytics", "Zelalytics");
  // Callers such as CreateBatchManager use the result without a check, so this must not return
  // null. Missing settings therefore show when a controller is constructed, not when the first
  // batch is due.
  if (!config) throw engine::InvalidOperationError("The batches of events have no settings.");
  return config;
}

}  // namespace vantor
