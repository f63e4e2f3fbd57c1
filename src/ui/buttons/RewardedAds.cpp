/*
 * Holds the ads service in use, one for each App, and begins with one that has no ads. Callers
 * therefore get an object from Current even before Use has been called.
 */
#include "ui/buttons/RewardedAds.h"

#include "engine/base/App.h"

namespace vantor {

using namespace engine;

namespace {

class NoAds : public IRewardedAds {
 public:
  bool IsAdReady(const std::string&) const override { return false; }
  Ptr<AdDisplayData> SendRewardedButtonImpression(const std::string&, const AnalyticsContext&) override { return {}; }
  // Completes with FAILED instead of throwing, so whoever waits for the ad goes on without a
  // reward.
  Task<AD_STATUS> ShowRewarded(Ptr<AdDisplayData>) override { co_return AD_STATUS::FAILED; }
};

struct AdsInUse {
  Ptr<IRewardedAds> ads = New<NoAds>();
};

}  // namespace

const Ptr<IRewardedAds>& IRewardedAds::Current() { return App::Current().Static<AdsInUse>().ads; }
void IRewardedAds::Use(Ptr<IRewardedAds> ads) { App::Current().Static<AdsInUse>().ads = std::move(ads); }

}  // namespace vantor
