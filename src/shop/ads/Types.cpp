/*
 * Registers the ad services, settings, screens, buttons and requirement controllers with the type
 * registry.
 */
#include "shop/ads/ARewardedButton.h"
#include "shop/ads/AdCappingRequirements.h"
#include "shop/ads/AdScreens.h"
#include "shop/ads/AdsConfig.h"
#include "shop/ads/AdsService.h"
#include "shop/ads/BannerSafeAreaContainer.h"
#include "shop/ads/FakeAdsDisplayer.h"
#include "shop/ads/FakeAdsProvider.h"
#include "shop/ads/InventoryAdsCountPatch.h"
#include "shop/ads/SafeAreaCanvas.h"

namespace vantor {

void RegisterShopAdsTypes() {
  // The types go to the registry that is current during the call, so that one has to be in place
  // first. A new ad class that the registry should know needs its place in a list below.
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<AdsService, AdsConfig, FakeAdsProvider, FakeAdsProviderConfig, InventoryAdsCountPatch>();
  types.Add<LoadingScreenScript, WaitingForRewardScreenScript, UIRotator>();
  types.Add<FakeAdsDisplayer, FakeBannerAutoPosition, BannerSafeAreaContainer>();
  types.Add<ARewardedButton, ShopRewardedButton, SafeAreaCanvas>();
  types.Add<CalendarInterstitialRequirementController, PlaytimeSinceInterstitialRequirementController,
            GameCountInterstitialRequirementController>();
}

}  // namespace vantor
