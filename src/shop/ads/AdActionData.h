#pragma once

#include <optional>

#include "engine/base/Task.h"
#include "inventory/resources/TransactionContext.h"
#include "shop/ads/AdResponse.h"
#include "shop/ads/AdsModuleDto.h"

namespace vantor {

class GameTimerService;
class PlayerInventoryService;

ENGINE_ENUM(AD_ACTION, DISPLAY, LOAD);

// One load or display, from the wish to its end. Times are play time since the start, in seconds.
class AdActionData : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  virtual AD_ACTION Action() const = 0;
  AD_STATUS Status() const { return response ? response->status : AD_STATUS::PENDING; }
  void ResetStartedAt(const GameTimerService& gameTimer);
  // Services that aren't given have nothing to add.
  virtual void AppendTrackingData(AnalyticsContext& parameters, const GameTimerService* gameTimer,
                                  const PlayerInventoryService* inventory) const;

  TransactionContext adContext;
  float createdAt = 0, startedAt = 0;
  AD_TYPE type = AD_TYPE::NONE;
  std::optional<AdResponse> response;
  std::string error, errorDetails;
  float value = 1;  // of its events

 protected:
  AdActionData() = default;
  AdActionData(AD_TYPE type, TransactionContext adContext, const GameTimerService& gameTimer);
};

class AdDisplayData : public AdActionData {
 public:
  static void Describe(engine::TypeBuilder& type);
  AdDisplayData() = default;
  AdDisplayData(AD_TYPE type, TransactionContext adContext, const AdsPlacementDto* placement,
                const GameTimerService& gameTimer);

  AD_ACTION Action() const override { return AD_ACTION::DISPLAY; }
  bool ShouldGiveReward() const { return response && response->shouldGiveReward; }
  // A refusal leaves the loaded ad as it is.
  bool ShouldReloadAd() const { return !response || response->errorCode < 400 || response->errorCode > 499; }
  void AppendTrackingData(AnalyticsContext& parameters, const GameTimerService* gameTimer,
                          const PlayerInventoryService* inventory) const override;

  std::optional<AdsPlacementDto> placementDto;
  int nbSpams = 0;                        // how often another display was wanted while this one ran
  bool isFallbackToInterstitial = false;  // a rewarded ad whose place an interstitial takes
  engine::Task<> DisplayTask;             // while it is shown
};

class AdLoadingData : public AdActionData {
 public:
  static void Describe(engine::TypeBuilder& type);
  AdLoadingData() = default;
  AdLoadingData(AD_TYPE type, TransactionContext adContext, const GameTimerService& gameTimer)
      : AdActionData(type, std::move(adContext), gameTimer) {}

  AD_ACTION Action() const override { return AD_ACTION::LOAD; }
  void AppendTrackingData(AnalyticsContext& parameters, const GameTimerService* gameTimer,
                          const PlayerInventoryService* inventory) const override;

  int AttemptIndex = 0;
};

}  // namespace vantor
