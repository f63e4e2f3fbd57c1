/*
 * Reads the ads section of the settings and answers which format and which placement hold for a
 * wish. Describe tells the reader the fields' names; after a global or format entry is read, its
 * AfterRead step turns the text of an enum into a value. FindFormat and FindPlacement search from
 * the back, and TryGetPlacementConfig joins them: first the placement asked for, then the fallback
 * of the type's format. The pointers they return lead into the module's own vectors, so the module
 * has to outlive their use.
 */
#include "shop/ads/AdsModuleDto.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/values/EnumParser.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsContext.h"
#include "inventory/resources/PlayerInventoryService.h"

namespace vantor {

using engine::Format;

namespace {

// The search runs over the reversed list, so the entry that stands last wins. Member may be a
// field or a getter, as std::invoke takes both. The pointer is to the list's own element; null
// means that nothing matched.
template <class List, class Key, class Member>
auto* FindLast(const List& list, const Key& key, Member member) {
  const auto found =
      std::find_if(list.rbegin(), list.rend(), [&](const auto& entry) { return std::invoke(member, entry) == key; });
  return found != list.rend() ? &*found : nullptr;
}

// An empty text is the default, too.
template <class E>
E ParseNamed(const std::string& text, std::string_view complaint) {
  if (text.empty()) return {};
  // Unknown text is logged and then treated like an empty one, so a misspelt name doesn't stop the
  // reading.
  if (const auto value = EnumParser<E>::TryParse(text)) return *value;
  ZelLog::Error(std::string(complaint) + text);
  return {};
}

}  // namespace

void AdsGlobalDto::Describe(engine::TypeBuilder& type) {
  type.Class<AdsGlobalDto>("Zelkor.Ads.AdsGlobalDto")
      .Field("enableFallingToInterstitial", &AdsGlobalDto::enableFallingToInterstitial)
      .Field("disableAdsForLowTierDevices", &AdsGlobalDto::disableAdsForLowTierDevices)
      .Field("bannerPosition", &AdsGlobalDto::bannerPosition)
      .Field("delayToRewardUserSeconds", &AdsGlobalDto::delayToRewardUserSeconds)
      .Field("loadingScreenMaxTimeSeconds", &AdsGlobalDto::loadingScreenMaxTimeSeconds)
      .Field("splashScreenAdsLoadingTimeoutSeconds", &AdsGlobalDto::splashScreenAdsLoadingTimeoutSeconds)
      .Field("initWaitTimeoutSeconds", &AdsGlobalDto::initWaitTimeoutSeconds)
      .Field("displayIntegrationHelper", &AdsGlobalDto::displayIntegrationHelper)
      .AfterRead(&AdsGlobalDto::ReadPosition);
}

// Parsed once after reading, so Position() has nothing left to do; an object that was never read
// keeps NONE.
void AdsGlobalDto::ReadPosition() {
  _bannerPosition = ParseNamed<BannerPosition>(bannerPosition, "Failed parsing banner position: ");
}

void AdsFormatDto::Describe(engine::TypeBuilder& type) {
  type.Class<AdsFormatDto>("Zelkor.Ads.AdsFormatDto")
      .Field("adType", &AdsFormatDto::adType)
      .Field("isEnabled", &AdsFormatDto::isEnabled)
      .Field("fallbackPlacementId", &AdsFormatDto::fallbackPlacementId)
      .Field("androidId", &AdsFormatDto::androidId)
      .Field("timeoutDelayInSeconds", &AdsFormatDto::timeoutDelayInSeconds)
      .Field("initialTimeToWaitInSeconds", &AdsFormatDto::initialTimeToWaitInSeconds)
      .Field("maximumTimeToWaitInSeconds", &AdsFormatDto::maximumTimeToWaitInSeconds)
      .Field("multiplier", &AdsFormatDto::multiplier)
      .Field("maximumRepetition", &AdsFormatDto::maximumRepetition)
      .AfterRead(&AdsFormatDto::ReadType);
}

// A format with an unknown name stays in the list with the default type.
void AdsFormatDto::ReadType() { _adType = ParseNamed<AD_TYPE>(adType, "Failed parsing ad type: "); }

void AdsPlacementDto::Describe(engine::TypeBuilder& type) {
  type.Class<AdsPlacementDto>("Zelkor.Ads.AdsPlacementDto")
      .Field("placementId", &AdsPlacementDto::placementId)
      .Field("requirementId", &AdsPlacementDto::requirementId)
      .Option("Requirement")
      .Field("shouldPauseTimeScale", &AdsPlacementDto::shouldPauseTimeScale)
      .Field("skipPrice", &AdsPlacementDto::skipPrice)
      .Field("freeSkipRequirementId", &AdsPlacementDto::freeSkipRequirementId)
      .Option("Requirement");
}

void AdsPlacementDto::AppendTrackingData(AnalyticsContext& parameters, const PlayerInventoryService* inventory) const {
  parameters.Add({{"requirement_id", requirementId}});
  // A price of 0 counts as one and is reported; the default of -1 or an empty resource doesn't.
  // Without an inventory the number owned is left out.
  if (HasSkipPrice()) {
    parameters.AddParameter("skip_tickets_price", skipPrice.quantity);
    if (inventory != nullptr) {
      parameters.AddParameter("skip_tickets_owned", inventory->GetQuantity(skipPrice.resourceId));
    }
  }
  parameters.Add({{"free_skip_requirement_id", freeSkipRequirementId}});
}

void AdsModuleDto::Describe(engine::TypeBuilder& type) {
  type.Class<AdsModuleDto>("Zelkor.Ads.AdsModuleDto")
      .Field("global", &AdsModuleDto::global)
      .Field("formats", &AdsModuleDto::formats)
      .Field("placements", &AdsModuleDto::placements);
}

void AdsRemoteSettingsDto::Describe(engine::TypeBuilder& type) {
  type.Class<AdsRemoteSettingsDto>("Zelkor.Ads.AdsRemoteSettingsDto").Field("ads", &AdsRemoteSettingsDto::ads);
}

const AdsFormatDto* AdsModuleDto::FindFormat(AD_TYPE adType) const {
  return FindLast(formats, adType, &AdsFormatDto::AdType);
}

// Gives a copy, so the caller may keep it. Without an entry it has the defaults of the struct,
// such as a timeout of 10 seconds and isEnabled false.
AdsFormatDto AdsModuleDto::FormatOrDefault(AD_TYPE adType) const {
  const AdsFormatDto* format = FindFormat(adType);
  return format != nullptr ? *format : AdsFormatDto();
}

// The empty id is turned away first, since a placement read without an id has an empty one too and
// would match it.
const AdsPlacementDto* AdsModuleDto::FindPlacement(std::string_view placementId) const {
  return placementId.empty() ? nullptr : FindLast(placements, placementId, &AdsPlacementDto::PlacementId);
}

// A known placement is taken whatever the type, even if the settings have no format of that type.
// Otherwise the type's fallback is tried: with the fallback "b" for rewarded ads, an empty id
// gives the placement "b". The fallback has no further fallback, so a wrong name there ends in
// null.
const AdsPlacementDto* AdsModuleDto::TryGetPlacementConfig(AD_TYPE adType, std::string_view placementId) const {
  if (const AdsPlacementDto* placement = FindPlacement(placementId)) return placement;
  const AdsFormatDto* format = FindFormat(adType);
  if (format == nullptr) {
    ZelLog::Error(Format("Ad format not found for ad type: {0}", engine::EnumText(adType)));
    return nullptr;
  }
  if (format->fallbackPlacementId.empty()) {
    ZelLog::Error(Format("No fallback placement id defined for ad type: {0}", engine::EnumText(adType)));
    return nullptr;
  }
  const AdsPlacementDto* fallback = FindPlacement(format->fallbackPlacementId);
  if (fallback == nullptr) ZelLog::Error("Fallback placement id not found: " + format->fallbackPlacementId);
  return fallback;
}

}  // namespace vantor
