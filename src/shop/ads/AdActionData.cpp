/*
 * Keeps what is known of one ad load or display and writes it into analytics parameters. The game
 * timer stamps the creation, ResetStartedAt moves a second mark, and AppendTrackingData reports
 * the time since each. The display and loading variants add their own values after those of the
 * base.
 */
#include "shop/ads/AdActionData.h"

#include "engine/types/Describe.h"
#include "framework/time/GameTimerService.h"

namespace vantor {

void AdActionData::Describe(engine::TypeBuilder& type) {
  type.Class<AdActionData>("Zelkor.Ads.AdActionData")
      .Field("adContext", &AdActionData::adContext)
      .Field("createdAt", &AdActionData::createdAt)
      .Field("startedAt", &AdActionData::startedAt)
      .Field("type", &AdActionData::type)
      .Field("response", &AdActionData::response)
      .Field("error", &AdActionData::error)
      .Field("errorDetails", &AdActionData::errorDetails)
      .Field("value", &AdActionData::value);
}

void AdDisplayData::Describe(engine::TypeBuilder& type) {
  type.Class<AdDisplayData>("Zelkor.Ads.AdDisplayData")
      .Base<AdActionData>()
      .Field("placementDto", &AdDisplayData::placementDto)
      .Field("nbSpams", &AdDisplayData::nbSpams)
      .Field("isFallbackToInterstitial", &AdDisplayData::isFallbackToInterstitial);
}

void AdLoadingData::Describe(engine::TypeBuilder& type) {
  type.Class<AdLoadingData>("Zelkor.Ads.AdLoadingData").Base<AdActionData>();
}

// Until ResetStartedAt is called both marks are equal, and so are the reported duration and time.
AdActionData::AdActionData(AD_TYPE type, TransactionContext adContext, const GameTimerService& gameTimer)
    : adContext(std::move(adContext)),
      createdAt(gameTimer.GetPlaytimeSinceStartup()),
      startedAt(createdAt),
      type(type) {}

AdDisplayData::AdDisplayData(AD_TYPE type, TransactionContext adContext, const AdsPlacementDto* placement,
                             const GameTimerService& gameTimer)
    : AdActionData(type, std::move(adContext), gameTimer) {
  // A copy, so the data doesn't depend on how long the placement lives. With null, placementDto
  // isn't set here and AppendTrackingData leaves the placement out.
  if (placement != nullptr) placementDto = *placement;
}

void AdActionData::ResetStartedAt(const GameTimerService& gameTimer) {
  startedAt = gameTimer.GetPlaytimeSinceStartup();
}

void AdActionData::AppendTrackingData(AnalyticsContext& parameters, const GameTimerService* gameTimer,
                                      const PlayerInventoryService*) const {
  parameters.Add({{"ad_event_action", LowerCaseName(Action())}, {"ad_type", LowerCaseName(type)}});
  if (gameTimer != nullptr) {
    const float now = gameTimer->GetPlaytimeSinceStartup();
    // Created at 10, started at 25 and reported at 40 gives a duration of 15 and a time of 30.
    // Without a timer both are left out.
    parameters.Add({{"duration", now - startedAt}, {"time", now - createdAt}});
  }
  parameters.Add({{"error", error}, {"details", errorDetails}});
  if (response) response->AppendTrackingData(parameters);
  adContext.AppendTrackingData(parameters);
}

void AdDisplayData::AppendTrackingData(AnalyticsContext& parameters, const GameTimerService* gameTimer,
                                       const PlayerInventoryService* inventory) const {
  // Passes the inventory on, which the base ignores; only the placement below uses it.
  AdActionData::AppendTrackingData(parameters, gameTimer, inventory);
  parameters.Add({{"nb_spams", nbSpams}, {"fallback_to_interstitial", isFallbackToInterstitial}});
  if (placementDto) placementDto->AppendTrackingData(parameters, inventory);
}

void AdLoadingData::AppendTrackingData(AnalyticsContext& parameters, const GameTimerService* gameTimer,
                                       const PlayerInventoryService* inventory) const {
  AdActionData::AppendTrackingData(parameters, gameTimer, inventory);
  parameters.AddParameter("index", AttemptIndex);
}

}  // namespace vantor
