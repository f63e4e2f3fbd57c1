/*
 * Enters the services for offers in the type registry, then has the market's views registered and
 * its checks added.
 */
#include "engine/types/Type.h"
#include "shop/offers/MarketChecks.h"
#include "shop/offers/MarketRewardsBridgeService.h"
#include "shop/offers/MarketService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"

namespace vantor {

void RegisterShopOffersTypes() {
  engine::TypeRegistry::Current().Add<TemplatedViewsService, MarketService, MarketRewardsBridgeService>();
  RegisterMarketViews();
  AddMarketChecks();
}

}  // namespace vantor
