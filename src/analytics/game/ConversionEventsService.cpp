/*
 * Compares counters with the thresholds in the settings and sends the events that a new value has
 * reached. Levels, days, minutes, ads and custom counters all end in TriggerThresholdEvent, which
 * keeps the last value of each in _dataCache under its own key. Custom events by name go past it
 * and store nothing. The trigger methods use _config and the bound services without a check, so
 * AsyncInit must have succeeded before they are called.
 */
#include "analytics/game/ConversionEventsService.h"

#include <algorithm>

#include "core/async/TasksExtensions.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"
#include "framework/storage/SavedTogether.h"
#include "session/tracker/SessionTrackerService.h"
#include "shop/ads/AdsEventsController.h"
#include "shop/ads/AdsService.h"

namespace vantor {

void ConversionEventsService::Describe(engine::TypeBuilder& type) {
  type.Class<ConversionEventsService>("Zelkor.ConversionEvents.ConversionEventsService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> ConversionEventsService::GetDependencyClasses() const {
  return ServiceTypes<AdsService, AnalyticsService, DataCacheLocal, SessionTrackerService>();
}

engine::Task<ServiceInitializationResponse> ConversionEventsService::AsyncInit() {
  _config = ConversionEventsConfig::Instance();
  // Nothing is bound or subscribed yet at this point, so a failed start leaves nothing to undo.
  if (!_config) co_return {ServiceStatus::FAILURE, "There are no settings"};
  BindService(_adsService);
  BindService(_analytics);
  BindService(_dataCache);
  BindService(_sessionTracker);
  _cancellationMinutesTokenSrc.emplace();
  // Runs on beside the service, since waiting for it here would hold up the start for minutes of
  // play. It uses the services bound above, so it can't be started before them.
  TrackTime(_cancellationMinutesTokenSrc->Token()).Forget();
  _adsService->Events().OnRewardedClosed.Add(this, &ConversionEventsService::OnRewardedClosed);
  _adsService->Events().OnInterstitialClosed.Add(this, &ConversionEventsService::OnInterstitialClosed);
  co_return ServiceInitializationResponse::Success;
}

void ConversionEventsService::ResetService() {
  // AsyncInit may have ended before it bound the ads service, and then there is no subscription to
  // remove.
  if (_adsService) {
    _adsService->Events().OnRewardedClosed.Remove(this, &ConversionEventsService::OnRewardedClosed);
    _adsService->Events().OnInterstitialClosed.Remove(this, &ConversionEventsService::OnInterstitialClosed);
  }
  // Ends the wait for the next minute in TrackTime. The member is left empty, so a second reset
  // finds no source and AsyncInit can make a new one.
  SafeDispose(std::exchange(_cancellationMinutesTokenSrc, {}));
}

void ConversionEventsService::TriggerCustomByName(std::string_view eventName) const {
  const auto event = std::ranges::find(_config->CustomEvents, eventName, &CustomConversionEvent::Name);
  // An empty name is refused because it would match an event that has no name in the settings. Of
  // several events with the same name the first is sent.
  if (!eventName.empty() && event != _config->CustomEvents.end()) event->Trigger(*_analytics);
}

void ConversionEventsService::TriggerCustomThresholdEvent(const std::string& context, int value) {
  if (const Thresholds* thresholds = _config->FindCustomThresholds(context)) {
    // The context is part of the key, as in "ConversionEvents.hats", so a renamed counter starts
    // from a new stored value.
    return TriggerThresholdEvent(value, "ConversionEvents." + context, *thresholds, context);
  }
  ZelLog::Error("Tried to trigger a custom threshold event with context " + context +
                " but it was not found in the config");
}

// Each threshold between the last value and this one, in their order; of equal ones the first.
void ConversionEventsService::TriggerThresholdEvent(int value, const std::string& key, const Thresholds& thresholds,
                                                    std::string_view context) {
  const int before = _dataCache->GetInt(key);
  // A value that is equal or lower changes nothing, so a stored counter never goes down here.
  if (before >= value) return;
  const SavedTogether save;  // or a crash would lead to the same milestones again
  _dataCache->SetInt(key, value);
  std::vector<const ThresholdConversionEvent*> reached;
  for (const ThresholdConversionEvent& event : thresholds) {
    // The lower bound is exclusive and the upper one inclusive. With 3 stored and 7 given,
    // thresholds 5, 4, 5 and 2 leave 5, 4 and 5.
    if (event.Threshold > before && event.Threshold <= value) reached.push_back(&event);
  }
  // Stable, so that among equal thresholds the one listed first stays in front and survives the
  // next step: 5, 4, 5 becomes 4, 5.
  std::ranges::stable_sort(reached, {}, &ThresholdConversionEvent::Threshold);
  const auto equal = std::ranges::unique(reached, {}, &ThresholdConversionEvent::Threshold);
  reached.erase(equal.begin(), equal.end());
  for (const ThresholdConversionEvent* event : reached) event->Trigger(*_analytics, context);
}

engine::Task<> ConversionEventsService::TrackTime(engine::CancellationToken token) {
  co_await _analytics->WaitForServiceInitializationAsync();  // before that no event can be saved
  token.ThrowIfCancellationRequested();
  TriggerThresholdEvent(_sessionTracker->GetDaysSinceInstall(), DAY_REACHED_KEY, _config->DaysReached,
                        "Days retention");
  // A sorted copy, because the loop waits for one threshold after the other: with 2 before 1, the
  // first minute would be told only after the second.
  Thresholds thresholds = _config->MinutesReached;
  std::ranges::stable_sort(thresholds, {}, &ThresholdConversionEvent::Threshold);
  for (const ThresholdConversionEvent& event : thresholds) {
    // Thresholds are minutes and the play time is in seconds: threshold 1 after 55 seconds leaves
    // 5 to wait. A time already past gives zero or less, and the loop goes on at once.
    const int remaining = event.Threshold * 60 - _sessionTracker->GetTotalPlayTime();
    if (remaining >= 1) co_await engine::Delay(remaining, token);
    // Passes the threshold rather than the time played, so the stored value is the last minute
    // mark handled. One told in an earlier run is stopped by the stored value.
    TriggerThresholdEvent(event.Threshold, MINUTE_PLAYED_KEY, thresholds, "Minutes played");
  }
}

void ConversionEventsService::OnRewardedClosed(const engine::Ptr<AdDisplayData>& ad) {
  CountAd(*ad, REWARDED_SEEN_KEY, _config->RewardedVideosSeen, "RV seen");
}

void ConversionEventsService::OnInterstitialClosed(const engine::Ptr<AdDisplayData>& ad) {
  CountAd(*ad, INTERSTITIAL_SEEN_KEY, _config->InterstitialsSeen, "FS seen");
}

void ConversionEventsService::CountAd(const AdDisplayData& ad, const char* key, const Thresholds& thresholds,
                                      std::string_view context) {
  if (ad.Status() == AD_STATUS::SUCCEEDED) {
    // The stored value is itself the count. TriggerThresholdEvent saves the increased number even
    // when no threshold lies at it, so the next ad counts on from there.
    TriggerThresholdEvent(_dataCache->GetInt(key) + 1, key, thresholds, context);
  }
}

}  // namespace vantor
