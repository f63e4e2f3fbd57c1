/*
 * Declares the adapter through which rewarded buttons reach AdsService and hear of loaded and
 * closed ads.
 */
#pragma once

#include "engine/base/Subscription.h"
#include "ui/buttons/RewardedAds.h"

namespace vantor {

class AdsService;

// The ads service as rewarded buttons know it.
class RewardedButtonsAds : public IRewardedAds {
 public:
  explicit RewardedButtonsAds(AdsService& ads);
  bool IsAdReady(const std::string& location) const override;
  engine::Ptr<AdDisplayData> SendRewardedButtonImpression(const std::string& location,
                                                          const AnalyticsContext& context) override;
  engine::Task<AD_STATUS> ShowRewarded(engine::Ptr<AdDisplayData> data) override;

 private:
  engine::Ref<AdsService> _ads;
  // The callbacks capture this, so the subscriptions have to end with the object.
  std::vector<engine::Subscription> _events;
};

}  // namespace vantor
