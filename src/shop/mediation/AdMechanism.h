#pragma once

#include "shop/ads/AbstractAdsProvider.h"
#include "shop/mediation/IMediationSdk.h"

namespace vantor {

class SdkAdsAnalyticsController;

// How a rewarded ad came to its answer, for analytics.
struct RewardDecision {
  float elapsedTime = 0;  // seconds
  bool hasRewardTask = false, gotRewardCallback = false;
};

// Turns what the SDK is asked and tells about one ad unit into answers that can be awaited. There is one load and one
// display at a time, which all who ask share.
class AdMechanism : public AbstractAdMechanism {
 public:
  AdMechanism(AD_TYPE adType, std::string adId, engine::Ptr<IMediationSdk> sdk,
              engine::Ptr<SdkAdsAnalyticsController> sdkAnalytics);

  bool IsSetup() const { return !_adId.empty() && !IsDisposed(); }
  virtual bool IsReady() const { return IsSetup() && _sdk->IsReady(_adType, _adId); }
  engine::Task<AdResponse> Load(engine::Ptr<AdLoadingData> data);
  engine::Task<AdResponse> Display(engine::Ptr<AdDisplayData> data);
  // Hears no more of the SDK, and has no ads any more. What is under way fails.
  virtual void Dispose();
  bool IsDisposed() const { return _callbacks.empty(); }

  engine::Event<void()> Started, Clicked;

 protected:
  using Source = engine::TaskCompletionSource<AdResponse>;
  using AdInfo = IMediationSdk::AdInfo;
  using ErrorInfo = IMediationSdk::ErrorInfo;
  static AdResponse Response(AD_STATUS status, const AdInfo* ad, const ErrorInfo* error, bool shouldGiveReward,
                             const RewardDecision& decision = {});
  static AdResponse Success(const AdInfo& ad) { return Response(AD_STATUS::SUCCEEDED, &ad, nullptr, true); }

  virtual void LoadAdFromSdk() { _sdk->Load(_adType, _adId); }
  virtual void DisplayFromSdk() { _sdk->Show(_adType, _adId); }
  virtual void OnDisplayed(const AdInfo&) { Started.Raise(); }
  // The answer of a display whose ad is gone.
  virtual engine::Task<AdResponse> OnDismissed(AdInfo ad);

  void Report(std::string_view step, const AdActionData* data, const AdResponse& response) const;
  const engine::Ptr<AdDisplayData>& CurrentDisplay() const { return _currentDisplayData; }
  static AdResponse Disposed();

  const AD_TYPE _adType;
  const std::string _adId;
  const engine::Ptr<IMediationSdk> _sdk;
  std::optional<Source> _displayTcs;  // of the display under way

 private:
  void Listen();
  engine::Task<> Dismiss(AdInfo ad);

  engine::Ptr<SdkAdsAnalyticsController> _sdkAnalytics;
  std::optional<Source> _loadTcs;  // of the load under way, or of the last one until its ad is shown
  engine::Ptr<AdLoadingData> _currentLoadingData;
  engine::Ptr<AdDisplayData> _currentDisplayData;
  std::vector<engine::Subscription> _callbacks;
};

class InterstitialMechanism : public AdMechanism {
 public:
  InterstitialMechanism(std::string adId, engine::Ptr<IMediationSdk> sdk,
                        engine::Ptr<SdkAdsAnalyticsController> sdkAnalytics)
      : AdMechanism(AD_TYPE::INTERSTITIAL, std::move(adId), std::move(sdk), std::move(sdkAnalytics)) {}
};

// The reward is earned by an ad that was on the screen for long, or that the SDK rewards until shortly after its end.
class RewardedMechanism : public AdMechanism {
 public:
  static constexpr float kLongEnough = 25;  // seconds
  RewardedMechanism(std::string adId, float delayToRewardUser, engine::Ptr<IMediationSdk> sdk,
                    engine::Ptr<SdkAdsAnalyticsController> sdkAnalytics);
  void Dispose() override;

 protected:
  void DisplayFromSdk() override;
  engine::Task<AdResponse> OnDismissed(AdInfo ad) override;

 private:
  void OnRewardedEvent(const AdInfo& ad);

  const float _delayToRewardUser;          // seconds
  double startedAt = 0;                    // real time
  std::optional<Source> _shouldRewardTcs;  // of the display under way
  engine::Subscription _rewarded;
};

class BannerMechanism : public AdMechanism {
 public:
  BannerMechanism(std::string adId, BannerPosition position, engine::Ptr<IMediationSdk> sdk,
                  engine::Ptr<SdkAdsAnalyticsController> sdkAnalytics)
      : AdMechanism(AD_TYPE::BANNER, std::move(adId), std::move(sdk), std::move(sdkAnalytics)), _position(position) {}

  bool IsReady() const override { return _isReady && IsSetup(); }
  engine::Task<AdResponse> Hide(engine::Ptr<AdDisplayData> data);
  void Dispose() override;

 protected:
  void LoadAdFromSdk() override;
  void DisplayFromSdk() override;
  void OnDisplayed(const AdInfo& ad) override;
  engine::Task<AdResponse> OnDismissed(AdInfo ad) override;

 private:
  const BannerPosition _position;
  bool _isReady = false;
  std::optional<Source> _hideTcs;  // of the last one, until the next display
};

}  // namespace vantor
