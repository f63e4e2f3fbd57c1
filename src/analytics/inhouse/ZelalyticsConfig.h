#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

// The asset "ZelkorServices/Analytics/Zelalytics".
class ZelalyticsConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<ZelalyticsConfig> Instance();

  uint32_t batchingIntervalInSec = 5;  // so long events are gathered; 90 at most
  uint32_t maxBatchesToKeep = 10000;   // of each kind of event; 50000 at most
  uint32_t batchesToDeleteAtLimit = 100;
};

}  // namespace vantor
