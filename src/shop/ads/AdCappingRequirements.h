#pragma once

#include "inventory/requirements/CalendarDurationRequirementController.h"
#include "inventory/requirements/GameCounterRequirementController.h"
#include "inventory/requirements/PlaytimeDurationRequirementController.h"

// Requirements by which placements limit how often ads come that cover the game. Only ads that were shown count.
namespace vantor {

class CalendarInterstitialRequirementController : public ACalendarDurationRequirementController {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "calendar_time_since_last_ad"; }
  void Dispose() override;

 protected:
  std::string LastOccurenceDateCacheKey() const override { return "AdsService.LastAdTimestampMs"; }
  void OnDependenciesInitialized() override;

 private:
  std::vector<engine::Subscription> _ads;
};

class PlaytimeSinceInterstitialRequirementController : public APlaytimeDurationRequirementController {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "playtime_since_last_ad"; }
  void Dispose() override;

 protected:
  std::string LastOccurenceTotalPlaytimeCacheKey() const override { return "AdsService.LastAdTotalPlaytimeSeconds"; }
  void OnDependenciesInitialized() override;

 private:
  std::vector<engine::Subscription> _ads;
};

// Ads for a reward don't count here.
class GameCountInterstitialRequirementController : public AGameCounterRequirementController {
 public:
  static constexpr const char* GAME_PLAY_INTERSTITIALS_COUNTER_ID = "interstitials";
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "game_count_since_last_interstitial"; }
  void Dispose() override;

 protected:
  std::string CounterId() const override { return GAME_PLAY_INTERSTITIALS_COUNTER_ID; }
  void OnDependenciesInitialized() override;

 private:
  engine::Subscription _interstitials;
};

}  // namespace vantor
