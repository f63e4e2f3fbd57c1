/*
 * Judges from memory and system level whether a device is too weak for ads. ShouldDisableAds
 * reports the verdict to analytics whatever the setting says, and the setting then decides whether
 * it turns ads off.
 */
#include "shop/ads/DeviceRestrictionController.h"

#include "core/values/StringExtensions.h"
#include "engine/system/Device.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

constexpr int kLeastMemory = 1500, kSmallMemory = 1999;          // MB
constexpr int kLeastLevel = 24, kLeastLevelForSmallMemory = 30;  // of the system's interface

// The second piece of "Android OS 11 / API-30/...", if it's a number alone.
std::optional<int> SystemLevel(std::string_view system) {
  const size_t begin = system.find('-');
  // Without a dash the level counts as 30, which passes both limits, so memory alone decides.
  if (begin == std::string_view::npos) return kLeastLevelForSmallMemory;
  const std::string_view rest = system.substr(begin + 1);
  return ParseExactly<int>(rest.substr(0, rest.find('-')));
}

}  // namespace

bool DeviceRestrictionController::ShouldDisableAds(const AdsGlobalDto& settings, AnalyticsService& analytics) {
  const bool isLow = IsDeviceTooLowForAds();
  analytics.SetUserProperty("is_low_tier_device", isLow);
  return isLow && settings.disableAdsForLowTierDevices;
}

bool DeviceRestrictionController::IsDeviceTooLowForAds() {
  const engine::Device& device = engine::Device::Current();
  if (device.memory < kLeastMemory) return true;
  if (LowerCased(device.operatingSystem).find("android") == std::string::npos) return false;
  const std::optional<int> level = SystemLevel(device.operatingSystem);
  // A level that can't be read isn't held against the device. With 1800 MB, level 28 is too low
  // and 30 isn't; with 2500 MB, 28 passes and 23 doesn't.
  return level && (*level < kLeastLevel || (device.memory <= kSmallMemory && *level < kLeastLevelForSmallMemory));
}

}  // namespace vantor
