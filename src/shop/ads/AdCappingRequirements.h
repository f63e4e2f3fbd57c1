/*
 * Declares three caps that differ in their measure: calendar time, playtime or a count of games.
 * Each hands CountingSince a base class, the method of that base to call, and the functions that
 * subscribe it to shown ads. What is left to the classes is the name of their type and the key or
 * counter they use.
 */
#pragma once

#include "inventory/requirements/CalendarDurationRequirementController.h"
#include "inventory/requirements/CountingSince.h"
#include "inventory/requirements/GameCounterRequirementController.h"
#include "inventory/requirements/PlaytimeDurationRequirementController.h"

// Requirements by which placements limit how often ads come that cover the game. Only ads that were shown count.
namespace vantor {

// Both have the shape that CountingSince takes as template arguments, so a change of signature
// here must be made there too.
engine::Subscription WhenInterstitialShown(const engine::Delegate<void()>& action);
engine::Subscription WhenRewardedShown(const engine::Delegate<void()>& action);

// Listens to rewarded ads as well as to interstitials, whatever its name says: either one is a new
// occurrence.
class CalendarInterstitialRequirementController
    : public CountingSince<ACalendarDurationRequirementController,
                           &ACalendarDurationRequirementController::OnNewOccurence, &WhenInterstitialShown,
                           &WhenRewardedShown> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "calendar_time_since_last_ad"; }

 protected:
  // Differs from the key of the playtime cap, so that neither reads the other's value. After a
  // change, what was stored under the old key would no longer be found.
  std::string LastOccurenceDateCacheKey() const override { return "AdsService.LastAdTimestampMs"; }
};

class PlaytimeSinceInterstitialRequirementController
    : public CountingSince<APlaytimeDurationRequirementController,
                           &APlaytimeDurationRequirementController::OnNewOccurence, &WhenInterstitialShown,
                           &WhenRewardedShown> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "playtime_since_last_ad"; }

 protected:
  std::string LastOccurenceTotalPlaytimeCacheKey() const override { return "AdsService.LastAdTotalPlaytimeSeconds"; }
};

// Ads for a reward don't count here.
class GameCountInterstitialRequirementController
    : public CountingSince<AGameCounterRequirementController, &AGameCounterRequirementController::ResetCounter,
                           &WhenInterstitialShown> {
 public:
  // Public, so that code elsewhere can name the very counter that CounterId gives.
  static constexpr const char* GAME_PLAY_INTERSTITIALS_COUNTER_ID = "interstitials";
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "game_count_since_last_interstitial"; }

 protected:
  std::string CounterId() const override { return GAME_PLAY_INTERSTITIALS_COUNTER_ID; }
};

}  // namespace vantor
