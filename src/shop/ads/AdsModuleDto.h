#pragma once

#include "core/values/StringExtensions.h"
#include "engine/types/Enum.h"
#include "inventory/resources/PlayerInventory.h"

namespace vantor {

class AnalyticsContext;
class PlayerInventoryService;

ENGINE_ENUM(AD_TYPE, NONE, REWARDED, INTERSTITIAL, BANNER, CROSS_PROMOTION);
ENGINE_ENUM(BannerPosition, NONE, BOTTOM, TOP);

// The section "ads" of the settings document. Times are in seconds.
struct AdsGlobalDto {
  static void Describe(engine::TypeBuilder& type);

  bool enableFallingToInterstitial = true;  // in place of a rewarded ad that isn't there
  bool disableAdsForLowTierDevices = false;
  std::string bannerPosition;                      // by name
  float delayToRewardUserSeconds = 3;              // that the reward may come after the ad was closed
  float loadingScreenMaxTimeSeconds = 3;           // for an ad that is loaded when it's wanted; 0 for never
  float splashScreenAdsLoadingTimeoutSeconds = 0;  // that the start waits for the first ads; negative for not at all
  float initWaitTimeoutSeconds = 2;                // that it waits for the provider
  bool displayIntegrationHelper = false;           // the provider shows its own tools for developers

  BannerPosition Position() const { return _bannerPosition; }

 private:
  void ReadPosition();
  BannerPosition _bannerPosition = BannerPosition::NONE;
};

// What a provider and the loading of a type of ads need.
struct AdsFormatDto {
  static void Describe(engine::TypeBuilder& type);

  std::string adType;  // by name
  bool isEnabled = false;
  std::string fallbackPlacementId;  // for wishes without a known placement
  std::string androidId;            // the ad unit
  float timeoutDelayInSeconds = 10;
  float initialTimeToWaitInSeconds = 0.5f;  // after a load that failed; then longer and longer
  float maximumTimeToWaitInSeconds = 60;
  float multiplier = 2;
  int maximumRepetition = -1;  // of loads; -1 for no end

  AD_TYPE AdType() const { return _adType; }
  const std::string& Id() const { return androidId; }

 private:
  void ReadType();
  AD_TYPE _adType = AD_TYPE::NONE;
};

// A place in the game that shows ads. What asks for one there names it as the source of its transaction.
struct AdsPlacementDto {
  static void Describe(engine::TypeBuilder& type);
  const std::string& PlacementId() const { return placementId; }
  // Nobody is paid for skipping.
  bool HasSkipPrice() const { return !skipPrice.resourceId.empty() && skipPrice.quantity >= 0; }
  void AppendTrackingData(AnalyticsContext& parameters, const PlayerInventoryService* inventory) const;

  std::string placementId;
  std::string requirementId;                  // without it there is no ad
  bool shouldPauseTimeScale = false;          // the game's time stops during the ad
  ResourceItem skipPrice = {.quantity = -1};  // whoever has so much pays it in place of the ad
  std::string freeSkipRequirementId;          // whoever fulfils it needs no ad at all
};

// Of several formats with one type, and placements with one id, the last one counts.
class AdsModuleDto {
 public:
  static void Describe(engine::TypeBuilder& type);

  const AdsGlobalDto& Global() const { return global; }
  const AdsFormatDto* FindFormat(AD_TYPE adType) const;  // none when there is none
  AdsFormatDto FormatOrDefault(AD_TYPE adType) const;
  // The one with this id, or else the one that the format names; none, after a word to the log, without both.
  const AdsPlacementDto* TryGetPlacementConfig(AD_TYPE adType, std::string_view placementId) const;

 private:
  const AdsPlacementDto* FindPlacement(std::string_view placementId) const;

  AdsGlobalDto global;
  std::vector<AdsFormatDto> formats;
  std::vector<AdsPlacementDto> placements;
};

struct AdsRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type);
  AdsModuleDto ads;
};

// The name of a type, an action or a step as events and stored keys have it: "rewarded".
template <engine::DescribedEnum E>
std::string LowerCaseName(E value) {
  return LowerCased(engine::EnumText(value));
}

// The resource that counts the ads of a type that the player has seen.
inline std::string DisplayCountId(AD_TYPE adType) { return "ads_displayed." + LowerCaseName(adType); }

}  // namespace vantor
