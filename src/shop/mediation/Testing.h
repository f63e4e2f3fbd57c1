/*
 * Plays the SDK's part on timers, so that tests decide how long ads take, how they fail, and how
 * often or in what order their events are told. Load and Show start tasks that run on by
 * themselves and report through the callbacks of the ad type. Each task takes a copy of the script
 * when it starts, so a change to the script touches only later calls. Tests compare what the game
 * did with the recorded calls and the count of earned ads.
 */
#pragma once

#include "engine/base/Waits.h"
#include "shop/mediation/IMediationSdk.h"

namespace vantor {

// How one ad goes. Times are in seconds.
struct AdScript {
  double loadDelay = 0.2;
  int loadError = 0;  // 0: there is one
  int displayError = 0;
  double secondsOnScreen = 5;
  int closings = 1;              // how often its end is told
  std::optional<double> reward;  // after the end, or before it
  int rewards = 1;               // how often
  double revenue = 0.01;
};

// An SDK whose next ads go as the script says.
class SimulatedSdk : public IMediationSdk {
 public:
  bool IsInitialized() const override { return isInitialized; }
  void SetUserId(const std::string& userId) override { calls.push_back("user " + userId); }
  void SetVerboseLogging(bool) override {}
  void Initialize(const std::string&) override { RunInitialize().Forget(); }
  void ShowMediationDebugger() override {}
  bool AppliesConsent() const override { return true; }
  void SetHasUserConsent(bool hasConsent) override { calls.push_back(hasConsent ? "consent" : "no consent"); }
  void SetDoNotSell(bool) override {}
  void SetDataProcessingOptions(const std::vector<std::string>& options) override {
    // Only the first option is kept, and an empty list is recorded as "all data".
    calls.push_back(options.empty() ? "all data" : options.front());
  }

  bool IsReady(AD_TYPE adType, const std::string&) const override { return _ready[static_cast<size_t>(adType)]; }
  void Expire(AD_TYPE adType) { _ready[static_cast<size_t>(adType)] = false; }
  void Load(AD_TYPE adType, const std::string& adId) override { RunLoad(adType, adId, script).Forget(); }
  void Show(AD_TYPE adType, const std::string& adId) override {
    // Readiness is used up at once, even if the display then fails, so another show needs another
    // load.
    Expire(adType);
    RunShow(adType, {.adUnitIdentifier = adId, .networkName = "net", .revenue = script.revenue}, script).Forget();
  }
  void CreateBanner(const std::string& adId, BannerPosition, engine::Color) override {
    RunLoad(AD_TYPE::BANNER, adId, script).Forget();
  }
  void HideBanner(const std::string& adId) override { Of(AD_TYPE::BANNER).OnHidden.Raise({.adUnitIdentifier = adId}); }

  AdScript script;
  double initializeDelay = 0.5;
  bool isInitialized = false;
  std::vector<std::string> calls;
  int earned = 0;  // ads that should pay, by what the SDK has told

 private:
  engine::Task<> RunInitialize() {
    co_await engine::RealSeconds(initializeDelay);
    isInitialized = true;
    OnInitialized.Raise();
  }
  // Id and script come by value, because the caller's references may be gone when the task resumes
  // after the delay.
  engine::Task<> RunLoad(AD_TYPE adType, std::string adId, AdScript how) {
    co_await engine::RealSeconds(how.loadDelay);
    if (how.loadError != 0) {
      Of(adType).OnLoadFailed.Raise({.code = how.loadError, .codeName = "WHY"});
      co_return;
    }
    // Set before the event, so that a listener that asks IsReady gets true.
    _ready[static_cast<size_t>(adType)] = true;
    Of(adType).OnLoaded.Raise({.adUnitIdentifier = adId});
  }
  engine::Task<> RunShow(AD_TYPE adType, AdInfo ad, AdScript how) {
    Callbacks& callbacks = Of(adType);
    co_await engine::NextFrame();
    if (how.displayError != 0) {
      callbacks.OnDisplayFailed.Raise(ad, {.code = how.displayError});
      co_return;
    }
    callbacks.OnDisplayed.Raise(ad);
    callbacks.OnRevenuePaid.Raise(ad);
    // A banner has no end of its own: its OnHidden comes from HideBanner.
    if (adType == AD_TYPE::BANNER) co_return;
    if (adType == AD_TYPE::REWARDED && (how.reward || how.secondsOnScreen >= 25)) ++earned;
    // Started before the wait below, so that both run side by side. With 5 seconds on screen, a
    // reward of -1 is told at 4 seconds, before the end, and one of 2 at 7 seconds, after it.
    if (how.reward) Reward(ad, how.secondsOnScreen + *how.reward, how.rewards).Forget();
    co_await engine::RealSeconds(how.secondsOnScreen);
    for (int i = 0; i < how.closings; ++i) {
      callbacks.OnHidden.Raise(ad);
      co_await engine::RealSeconds(0.3);
    }
  }
  engine::Task<> Reward(AdInfo ad, double delay, int times) {
    co_await engine::RealSeconds(delay);
    for (int i = 0; i < times; ++i) Of(AD_TYPE::REWARDED).OnRewarded.Raise(ad);
  }

  std::array<bool, 5> _ready{};
};

}  // namespace vantor
