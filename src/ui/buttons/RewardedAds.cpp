#include "ui/buttons/RewardedAds.h"

#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/content/AssetLoader.h"

namespace vantor {

using namespace engine;

namespace {

constexpr double kSeconds = 3;

class TestRewardedAds : public IRewardedAds {
 public:
  bool IsAdReady() const override { return !_isShowing; }
  Ptr<AdDisplayData> SendRewardedButtonImpression(const std::string&, const AnalyticsContext&) override {
    return New<AdDisplayData>();
  }
  Task<AD_STATUS> ShowRewarded(Ptr<AdDisplayData>) override {
    _isShowing = true;
    const Subscription end([this] {
      _isShowing = false;
      OnAdClosed.Raise();
    });
    const Ref<SceneObject> card = co_await AssetLoader::Current().Instantiate("TestAdCard");
    co_await RealSeconds(kSeconds);
    AssetLoader::Current().ReleaseInstance(card);
    co_return AD_STATUS::SUCCEEDED;
  }

 private:
  bool _isShowing = false;
};

struct AdsInUse {
  Ptr<IRewardedAds> ads = New<TestRewardedAds>();
};

}  // namespace

const Ptr<IRewardedAds>& IRewardedAds::Current() { return App::Current().Static<AdsInUse>().ads; }
void IRewardedAds::Use(Ptr<IRewardedAds> ads) { App::Current().Static<AdsInUse>().ads = std::move(ads); }

}  // namespace vantor
