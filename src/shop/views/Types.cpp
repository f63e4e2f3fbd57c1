/*
 * Makes the shop's views known to the engine's current type registry and gives the shop its entry
 * in the navigation. Both go into shared registries, so this has to run before anything looks up
 * these types or that page there.
 */
#include "engine/types/Type.h"
#include "meta/station/NavigationPages.h"
#include "shop/views/CustomMarketOfferView.h"
#include "shop/views/CustomMarketPurchaseButton.h"
#include "shop/views/CustomMarketSectionView.h"
#include "shop/views/MarketOfferBackground.h"
#include "shop/views/MarketOfferInfoPopup.h"
#include "shop/views/MarketOfferPopup.h"
#include "shop/views/MarketOfferWidgetView.h"
#include "shop/views/MarketPage.h"
#include "shop/views/MarketTitleBanner.h"
#include "shop/views/PriceDisplayers.h"
#include "shop/views/RestorePurchasesButton.h"
#include "shop/views/ShopPageView.h"

namespace vantor {

void RegisterShopViewsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  // Base views are added next to the ones derived from them, as each is a type with a description
  // of its own.
  types.Add<MarketPage, MarketSectionView, CustomMarketSectionView, MarketSubSectionView, MarketTitleBanner,
            ShopPageView>();
  types.Add<MarketOfferView, CustomMarketOfferView, MarketOfferBackground, CustomMarketOfferBackground>();
  types.Add<MarketOfferPopup, MarketOfferInfoPopup, MarketRewardView, MarketOfferWidgetView, MarketHomeWidgetsView>();
  types.Add<MarketPurchaseButton, CustomMarketPurchaseButton, MarketPurchaseCountView, RestorePurchasesButton>();
  types.Add<MarketCurrencyPriceDisplayer, CustomMarketCurrencyPriceDisplayer, MarketIapPriceDisplayer,
            MarketCurrencyPriceBefore, MarketDiscountPercentageDisplayer, CustomMarketDiscountPercentageDisplayer,
            MarketNotDiscountedPriceDisplayer>();
  // The entry leads to the market page through its config. ShopPageView is only registered as a
  // type above and gets no entry here.
  NavigationPages::Current().Add(ENavigationBarPageType::WIP_Shop, EGameContext::SHOP, engine::New<MarketPageConfig>());
}

}  // namespace vantor
