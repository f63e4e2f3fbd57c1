#pragma once

#include <optional>

#include "analytics/game/ConversionEventsConfig.h"
#include "core/services/Service.h"
#include "engine/base/Cancellation.h"

namespace vantor {

class AdDisplayData;
class AdsService;
class DataCacheLocal;
class SessionTrackerService;

// Tells the attribution partner of milestones: days since the game was installed, minutes played, ads seen, and what
// others report here. What each counter has reached is stored, so that nothing is told twice.
class ConversionEventsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* LEVEL_REACHED_KEY = "Adjust_levelReachedKey";
  static constexpr const char* DAY_REACHED_KEY = "Adjust_dayReachedKey";
  static constexpr const char* MINUTE_PLAYED_KEY = "Adjust_minutePlayedKey";
  static constexpr const char* REWARDED_SEEN_KEY = "Adjust_rewardedSeenKey";
  static constexpr const char* INTERSTITIAL_SEEN_KEY = "Adjust_interstitialSeenKey";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  void TriggerCustomByName(std::string_view eventName) const;  // each call sends it again
  void TriggerLevelReached(int level) {
    TriggerThresholdEvent(level, LEVEL_REACHED_KEY, _config->LevelsReached, "level reached");
  }
  void TriggerCustomThresholdEvent(const std::string& context, int value);

 private:
  void TriggerThresholdEvent(int value, const std::string& key, const Thresholds& thresholds, std::string_view context);
  engine::Task<> TrackTime(engine::CancellationToken token);
  void OnRewardedClosed(const engine::Ptr<AdDisplayData>& ad);
  void OnInterstitialClosed(const engine::Ptr<AdDisplayData>& ad);
  void CountAd(const AdDisplayData& ad, const char* key, const Thresholds& thresholds, std::string_view context);

  std::optional<engine::CancellationTokenSource> _cancellationMinutesTokenSrc;
  engine::Ptr<ConversionEventsConfig> _config;
  engine::Ref<AdsService> _adsService;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCache;
  engine::Ref<SessionTrackerService> _sessionTracker;
};

}  // namespace vantor
