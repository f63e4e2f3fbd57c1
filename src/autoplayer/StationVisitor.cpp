/*
 * Plays the player's time between two runs through the game's own services. Visit takes mission
 * rewards, shops, equips and improves in turn, and repeats this until a round brings neither a
 * chest nor an improvement. The helpers share the set of things he has met, which Meet fills, and
 * the caller's count of ads, which Shop lowers. Prices and unlocks are asked of the services anew
 * as he goes, since each purchase may change them.
 */
#include "autoplayer/StationVisitor.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "progress/chapters/StagesService.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "progress/rewards/Reward.h"
#include "shop/offers/MarketService.h"

namespace vantor {

namespace {

bool IsValid(std::string_view requirement) {
  return GetService<RequirementsService>()->GetValidity(requirement).IsValid;
}

// What he buys with stamps. He saves for the first that there is.
constexpr std::string_view kWishes[] = {"weekendParcel", "weeklySilverKey", "uncommonChest"};

// Order decides: if weekendParcel is offered but its requirement isn't met, weeklySilverKey is
// next. Only the first price of an offer is looked at, so an offer named here needs at least one.
std::string_view FirstWish(const MarketOffers& offers) {
  for (const std::string_view wish : kWishes) {
    const auto offer = std::ranges::find(offers, wish, &MarketOfferData::Id);
    if (offer != offers.end() && IsValid((*offer)->Prices.front()->purchaseRequirementId)) return wish;
  }
  return {};
}

// Free and ad prices are taken only while he owns less of their currency than the price names:
// with a quantity of 1, owning 0 says yes and owning 1 says no. Keys are spent on any offer that
// takes them, other currencies only on the wish.
bool Wants(const MarketOfferData& offer, const MarketOfferPriceDto& price, std::string_view wish, int ads) {
  if (!IsValid(price.purchaseRequirementId)) return false;
  const std::string& currency = price.currency.resourceId;
  const int owned = GetService<PlayerInventoryService>()->GetQuantity(currency);
  switch (price.PaymentType()) {
    case MarketOfferPriceType::FREE:
      return owned < price.currency.quantity;
    case MarketOfferPriceType::REWARDED:
      return owned < price.currency.quantity && ads > 0;
    case MarketOfferPriceType::CURRENCY:
      return owned >= price.currency.quantity && (currency.starts_with("currency.key_") || offer.Id() == wish);
    default:
      return false;
  }
}

}  // namespace

int StationVisitor::Visit(engine::TestApp& app, int& ads) {
  int purchases = 0;
  const auto stages = GetService<StagesService>();
  stages->MarkActualStageAsShown();
  if (!stages->IsFirstStageInChapter()) {  // on the way through a chapter the rest is closed
    TakeMissionRewards();
    return 0;
  }
  for (bool goesOn = true; goesOn;) {  // what he buys completes missions, and those pay for more
    TakeMissionRewards();
    const int chests = Shop(app, ads);
    WearTheBest();
    const bool improved = Improve();
    purchases += chests + (improved ? 1 : 0);
    // Only chests and improvements keep the loop going. Two chests and one improvement add 3 to
    // the count and start another round; a round that bought just a parcel is the last.
    goesOn = chests > 0 || improved;
  }
  return purchases;
}

void StationVisitor::TakeMissionRewards() {
  const auto missions = GetService<MissionsService>();
  if (!IsValid(MissionsService::MissionUnlockedRequirement)) return;
  Meet("missions");
  for (const auto& mission : missions->GetActiveMissions()) {
    if (mission->ReadyToClaim()) missions->ClaimMission(mission->Id());
  }
  using Keys = ResourceKeys;
  // Single missions are claimed before the daily and weekly rewards, so that what they add can
  // count towards these in the same visit.
  missions->ClaimRewards(missions->GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints));
  missions->ClaimRewards(missions->GetActiveRewardsByType(Keys::weeklyMissionType, Keys::weeklyMissionPoints));
}

// Buys at each price for as long as Wants agrees. The list of offers is read once, but the wish is
// worked out again before every purchase, because the last one may have used up its requirement.
int StationVisitor::Shop(engine::TestApp& app, int& ads) {
  if (!IsValid(ResourceKeys::unlockShopRequirement)) return 0;
  const MarketOffers offers = GetService<MarketService>()->VisibleOffers();
  int chests = 0;
  for (const auto& offer : offers) {
    for (const auto& price : offer->Prices) {
      while (Wants(*offer, *price, FirstWish(offers), ads)) {
        Buy(app, offer, price);
        if (price->PaymentType() == MarketOfferPriceType::REWARDED) --ads;
        // Goes by the end of the id: uncommonChest counts, weekendParcel doesn't.
        if (offer->Id().ends_with("Chest")) ++chests;
      }
    }
  }
  return chests;
}

// An offer paid with an ad is collected directly; all others go through a purchase that is awaited
// while the app runs on.
void StationVisitor::Buy(engine::TestApp& app, const engine::Ptr<MarketOfferData>& offer,
                         const engine::Ptr<MarketOfferPriceDto>& price) {
  const auto market = GetService<MarketService>();
  Meet(offer->Id());
  if (price->PaymentType() == MarketOfferPriceType::REWARDED) {
    return market->CollectPurchase(*offer, price->priceId, TransactionContext(offer->Id(), offer->Id()), false);
  }
  const auto purchase = market->TryMakePurchase(market->SendOfferImpression(offer, price, {}, {}));
  if (app.Await(purchase) != PurchaseStatus::SUCCESS) {
    // A quiet return would let the loop in Shop try the same price again and again.
    throw engine::InvalidOperationError(offer->Id() + " can't be bought.");
  }
}

void StationVisitor::WearTheBest() {
  const auto equipment = GetService<EquipmentService>();
  for (const auto& item : equipment->GetFilteredAndSortedItems(nullptr, true)) {
    Meet(item->Kind().AnalyticsName());
    // Asked anew for each item, since the one before may have filled a slot.
    const EquipmentService::Slots slots = equipment->GetSlotsByCategory(item->Category(), true);
    const bool hasPlace = std::ranges::any_of(slots, [](const auto& slot) { return !slot->IsEquipped(); });
    // An item goes in if a slot is free, or if its rarity beats what is worn. A category without
    // slots is passed over.
    if (hasPlace || (!slots.empty() && item->CheckIsSuperiorRarity())) {
      item->TryEquipInSuitableSlot(ItemEquippingPolicy::ToEmptyOrSingleSlot);
    }
  }
}

// Buys at most one thing, a step of the road or a level of an equipped item, and tells whether it
// did. False lets Visit come to an end.
bool StationVisitor::Improve() {
  const auto road = GetService<TrainRoadService>();
  const auto equipment = GetService<EquipmentService>();
  const auto cost = [](const auto& item) { return item->UpgradePrice().Get(CurrencyKeys::trainParts); };
  EquipmentService::Items items = equipment->GetEquippedItems();
  std::erase_if(items, [](const auto& item) { return !item->CheckIsUpgradeAvailable(); });
  const auto cheapest = std::ranges::min_element(items, {}, cost);
  // The check for no items must come before the dereference, as cheapest is then the end of the
  // list. A tie goes to the road: at 50 parts each the road is bought, with an item at 40 the item
  // is.
  if (road->CanAffordCurrentUpgrade() && (items.empty() || road->GetCurrentUpgradeCost() <= cost(*cheapest))) {
    const Reward reward = road->GetCurrentReward();
    for (const auto& resource : reward.Resources()) Meet(resource->Key().ToString());
    road->BuyCurrentUpgrade();
    equipment->RequestImpactRecalculation();
    return true;
  }
  if (items.empty()) return false;
  // The category is noted rather than the item, so only its first upgrade is news.
  Meet("better " + (*cheapest)->Category().id);
  return (*cheapest)->TryUpgrade();
}

}  // namespace vantor
