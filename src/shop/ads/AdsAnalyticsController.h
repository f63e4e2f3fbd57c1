#pragma once

#include "engine/types/Enum.h"
#include "shop/ads/AdActionData.h"

namespace vantor {

class AnalyticsService;

// The steps of loads and displays.
ENGINE_ENUM(AD_ANALYTICS_STATUS, FAILED, SPAMMING, REQUEST, SHOULD, READY, START_LOAD_BEFORE, SUCCESS_LOAD_BEFORE,
            START, PAID, SUCCESS, FREE_SKIPPED, PAID_SKIPPED, SKIPPED, GOT_REWARD_FOR, FORCED_REWARD_FOR,
            GET_REWARD_BUTTON_CLICK_WHILE, DISPLAY_WAITING_FOR_REWARD_POPUP_WHILE, DISPLAY_CLAIM_REWARD_BUTTON_WHILE,
            CLOSE_WAITING_REWARD_POPUP_FOR, REWARDED_BUTTON_IMPRESSION, RECOVERABLE, RECOVERED);

// Tells analytics of each step, and what ads bring.
class AdsAnalyticsController : public engine::Shared {
 public:
  AdsAnalyticsController(engine::Ref<AnalyticsService> analytics, engine::Ref<GameTimerService> gameTimer,
                         engine::Ref<PlayerInventoryService> inventory);
  void SendAdEvent(const AdActionData& adData, AD_ANALYTICS_STATUS status);

 private:
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<GameTimerService> _gameTimer;
  engine::Ref<PlayerInventoryService> _inventory;
};

// What the SDK behind a provider does, in events of their own: "sdk_load_success".
class SdkAdsAnalyticsController : public engine::Shared {
 public:
  SdkAdsAnalyticsController(std::string providerName, engine::Ref<AnalyticsService> analytics);
  // The record and the response may be absent.
  void Send(std::string_view step, const AdActionData* adData, const AdResponse* response);

 private:
  std::string _providerName;
  engine::Ref<AnalyticsService> _analytics;
};

}  // namespace vantor
