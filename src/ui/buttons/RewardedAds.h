#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/types/Enum.h"

namespace vantor {

class AdDisplayData;  // what the ads service knows of one impression of a button
class AnalyticsContext;

ENGINE_ENUM(AD_STATUS, PENDING, SUCCEEDED, FAILED);

// What buttons for rewarded ads need of an ads service.
class IRewardedAds : public engine::Shared {
 public:
  // The one in use. A game without an ads service never has an ad.
  static const engine::Ptr<IRewardedAds>& Current();
  static void Use(engine::Ptr<IRewardedAds> ads);

  // Whether an ad can be shown at that placement now.
  virtual bool IsAdReady(const std::string& location) const = 0;
  // Players see a button that offers an ad at that placement.
  virtual engine::Ptr<AdDisplayData> SendRewardedButtonImpression(const std::string& location,
                                                                  const AnalyticsContext& context) = 0;
  // Ends with the ad, always; SUCCEEDED only if it has earned the reward. Screens of ads have canvases of the order
  // 1000 or above, since what lies lower can't be touched meanwhile.
  virtual engine::Task<AD_STATUS> ShowRewarded(engine::Ptr<AdDisplayData> data) = 0;
  // Of rewarded ads, and of those that may take their place.
  engine::Event<void()> OnAdLoaded, OnAdClosed;
};

}  // namespace vantor
