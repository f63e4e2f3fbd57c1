#pragma once

#include "shop/ads/AdsModuleDto.h"

namespace vantor {

class AnalyticsService;

// Devices that can hardly run the game have nothing left for ads.
class DeviceRestrictionController {
 public:
  // Also tells analytics what kind of device it is.
  static bool ShouldDisableAds(const AdsGlobalDto& settings, AnalyticsService& analytics);
  static bool IsDeviceTooLowForAds();
};

}  // namespace vantor
