/*
 * Starts a game with the shop's services for tests and offers short ways to look at offers, buy
 * them and count what came of it. The constructor puts the store in place, serves the services in
 * order and then begins the game. Show finds an offer and makes the purchase data that Buy hands
 * to the market. Rewards that would pop up are written to a string instead.
 */
#pragma once

#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "framework/events/EventDispatcherService.h"
#include "inventory/requirements/Testing.h"
#include "inventory/schedules/PeriodicResourcesService.h"
#include "inventory/schedules/SchedulerService.h"
#include "progress/rewards/CurrencyService.h"
#include "progress/rewards/RewardHelper.h"
#include "progress/rewards/RewardService.h"
#include "shop/ads/AdsService.h"
#include "shop/ads/FakeAdsProvider.h"
#include "shop/offers/MarketRewardsBridgeService.h"
#include "shop/offers/MarketService.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/purchases/Testing.h"
#include "ui/views/UIService.h"

namespace vantor {

// One start of the game without a network, with a shop in which nothing but the player's answers is missing. Rewards
// are those of the game.
struct ShopGame : RequirementsGame {
  // Without other wishes the clock starts on 4 February 2026 and the store is a fresh
  // ScriptedStore. A test that passes its own store can go on using it through the same pointer.
  explicit ShopGame(const std::filesystem::path& folder, std::string document,
                    engine::Ptr<ScriptedStore> givenStore = engine::New<ScriptedStore>(),
                    engine::UtcTime start = std::chrono::sys_days(std::chrono::year(2026) / 2 / 4))  // a Wednesday
      : RequirementsGame(folder, std::make_unique<engine::SteppedClock>(start), std::move(document)),
        store(std::move(givenStore)) {
    // Set before the first service is served, so that those which ask for a store get this one.
    IStore::Use(store);
    Serve<EventDispatcherService>(test);
    inventory = Serve<PlayerInventoryService>(test);
    Serve<PeriodicResourcesService>(test);
    Serve<SchedulerService>(test);
    Serve<GameConfigService>(test);
    Serve<CurrencyService>(test);
    Serve<RewardService>(test);
    // The callback holds this object, so the object has to stay where it is while rewards may be
    // shown. Each reward ends with a semicolon, as in "gems=100;".
    RewardHelper::SetPopup([this](const Reward& reward) { shown += reward.ToString() + ";"; });
    Serve<UIService>(test);
    context = Serve<GameContextService>(test);
    iap = Serve<IAPService>(test);
    Serve<AdsService>(test);
    ads = Serve<FakeAdsProvider>(test);
    Serve<TemplatedViewsService>(test);
    market = Serve<MarketService>(test);
    Serve<MarketRewardsBridgeService>(test);
    Begin();
    test.Frames(3);
  }
  // The player stands in the station.
  void Arrive() { context->SetContext(EGameContext::META); }

  engine::Ptr<MarketOfferData> Offer(std::string_view id) const {
    const auto offer = std::ranges::find(market->Offers(), id, &MarketOfferData::Id);
    return offer != market->Offers().end() ? *offer : nullptr;
  }
  // Players see the offer with the price of that place.
  engine::Ptr<MarketPurchaseData> Show(std::string_view offerId, size_t price = 0) const {
    // The offer has to exist and to have a price at that place, as neither is checked here.
    const auto offer = Offer(offerId);
    return market->SendOfferImpression(offer, offer->Prices[price], {{"location", "test"}}, {});
  }
  PurchaseStatus Buy(std::string_view offerId, size_t price = 0) {
    // The purchase needs the data of an impression, so each call shows the offer anew first.
    return test.Await(market->TryMakePurchase(Show(offerId, price)));
  }
  int Count(std::string_view resourceId) const { return inventory->GetQuantity(resourceId); }
  // Leaves the string empty, so the next call tells only what has been shown since.
  std::string TakeShown() { return std::exchange(shown, {}); }

  engine::Ptr<ScriptedStore> store;
  engine::Ref<PlayerInventoryService> inventory;
  engine::Ref<GameContextService> context;
  engine::Ref<IAPService> iap;
  engine::Ref<FakeAdsProvider> ads;
  engine::Ref<MarketService> market;
  std::string shown;  // rewards
};

}  // namespace vantor
