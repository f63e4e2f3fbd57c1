/*
 * Turns the records of loads and displays into analytics events. The first controller reports the
 * game's own steps with data from the game timer and the inventory, and adds a second event with
 * the revenue when an ad is paid. The other reports what a provider's SDK does and can work
 * without a record or a response.
 */
#include "shop/ads/AdsAnalyticsController.h"

#include "core/log/ZelLog.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/time/GameTimerService.h"
#include "inventory/resources/PlayerInventoryService.h"

namespace vantor {

AdsAnalyticsController::AdsAnalyticsController(engine::Ref<AnalyticsService> analytics,
                                               engine::Ref<GameTimerService> gameTimer,
                                               engine::Ref<PlayerInventoryService> inventory)
    : _analytics(std::move(analytics)), _gameTimer(std::move(gameTimer)), _inventory(std::move(inventory)) {}

void AdsAnalyticsController::SendAdEvent(const AdActionData& adData, AD_ANALYTICS_STATUS status) {
  const std::string step = LowerCaseName(status);
  AnalyticsContext parameters;
  adData.AppendTrackingData(parameters, _gameTimer.Get(), _inventory.Get());
  parameters.AddParameter("ad_event_status", step);
  // The name is made of step, action and type, so START for the load of a banner becomes "start
  // load banner". Renaming one of these enum values therefore renames events.
  _analytics->SendEvent(step + " " + LowerCaseName(adData.Action()) + " " + LowerCaseName(adData.type), adData.value,
                        parameters);
  if (status != AD_ANALYTICS_STATUS::PAID) return;
  // Revenue belongs to displays only. The general event has already gone out at this point; just
  // the "ad_paid" event is dropped.
  if (adData.Action() != AD_ACTION::DISPLAY) {
    ZelLog::Error("Could not cast adData to AdDisplayData for paid event.");
    return;
  }
  // A record without a response gives an empty one with a revenue of 0, where reading the optional
  // directly would be undefined.
  const AdResponse ad = adData.response.value_or(AdResponse());
  _analytics->SendAdEvent("ad_paid",
                          {.mediationName = ad.mediationName,
                           .revenue = ad.revenue,
                           .currency = ad.currency,
                           .networkName = ad.networkName,
                           .adUnitIdentifier = ad.adUnitIdentifier,
                           .placement = ad.placement},
                          parameters);
}

SdkAdsAnalyticsController::SdkAdsAnalyticsController(std::string providerName, engine::Ref<AnalyticsService> analytics)
    : _providerName(std::move(providerName)), _analytics(std::move(analytics)) {}

// Either pointer may be null, and what it would have added is then left out. The type falls back
// to NONE and the funnel to "unknown", so these parameters are there in each event.
void SdkAdsAnalyticsController::Send(std::string_view step, const AdActionData* adData, const AdResponse* response) {
  AnalyticsContext parameters;
  // This controller has no game timer or inventory, so it passes null for both and their data is
  // missing from these events.
  if (adData != nullptr) adData->AppendTrackingData(parameters, nullptr, nullptr);
  if (response != nullptr) response->AppendTrackingData(parameters);
  const std::string funnelId = adData != nullptr ? adData->adContext.FunnelId() : "";
  parameters.Add({{"ad_type", adData != nullptr ? adData->type : AD_TYPE::NONE},
                  {"funnel_id", funnelId.empty() ? "unknown" : funnelId},
                  {"provider_name", _providerName}});
  // The value is fixed at 1; the one in the record isn't used here. The prefix keeps these names
  // apart from those of SendAdEvent.
  _analytics->SendEvent("sdk_" + std::string(step), 1, parameters);
}

}  // namespace vantor
