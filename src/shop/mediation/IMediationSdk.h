#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "shop/ads/AdsModuleDto.h"

namespace vantor {

// All that the game needs of the SDK that shows real ads. Ads are rewarded ones, interstitials and banners; their units
// are known by ids. Everything is told on the main thread, some things late, twice or never.
class IMediationSdk : public engine::Shared {
 public:
  // The one that the program comes with; none when it has none.
  static const engine::Ptr<IMediationSdk>& Current();
  static void Use(engine::Ptr<IMediationSdk> sdk);

  virtual bool IsInitialized() const = 0;
  virtual void SetUserId(const std::string& userId) = 0;
  virtual void SetVerboseLogging(bool isVerbose) = 0;
  virtual void Initialize(const std::string& sdkKey) = 0;
  engine::Event<void()> OnInitialized;
  virtual void ShowMediationDebugger() = 0;

  // Whether the player has to be asked at all, where he is.
  virtual bool AppliesConsent() const = 0;
  virtual void SetHasUserConsent(bool hasConsent) = 0;
  virtual void SetDoNotSell(bool doNotSell) = 0;
  virtual void SetDataProcessingOptions(const std::vector<std::string>& options) = 0;  // of the networks behind it

  virtual bool IsReady(AD_TYPE adType, const std::string& adId) const = 0;
  virtual void Load(AD_TYPE adType, const std::string& adId) = 0;
  virtual void Show(AD_TYPE adType, const std::string& adId) = 0;
  // Banners are made first, and then loaded by themselves.
  virtual void CreateBanner(const std::string& adId, BannerPosition position, engine::Color background) = 0;
  virtual void HideBanner(const std::string& adId) = 0;

  // How the SDK chose among the networks.
  struct Waterfall {
    std::string name, testName;
    int64_t latencyMillis = 0;
  };
  struct AdInfo {
    std::string adUnitIdentifier, adFormat, networkName, networkPlacement, placement, creativeIdentifier;
    double revenue = 0;  // US dollars
    std::optional<Waterfall> waterfall;
  };
  struct ErrorInfo {
    int code = 0;
    std::string codeName, message;
    std::optional<Waterfall> waterfall;
  };
  // Of all units of a type. Displayed and hidden is also what happens to banners.
  struct Callbacks {
    engine::Event<void(const AdInfo&)> OnLoaded, OnDisplayed, OnClicked, OnHidden, OnRewarded, OnRevenuePaid;
    engine::Event<void(const ErrorInfo&)> OnLoadFailed;
    engine::Event<void(const AdInfo&, const ErrorInfo&)> OnDisplayFailed;
  };
  Callbacks& Of(AD_TYPE adType) { return _callbacks[static_cast<size_t>(adType)]; }

 private:
  std::array<Callbacks, 5> _callbacks;
};

}  // namespace vantor
