/*
 * Answers two questions for an offer's card: whether all of its prices are used up, and how many
 * goods its reward brings.
 */
#include "shop/views/CustomMarketOfferView.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "progress/rewards/RewardService.h"
#include "shop/views/CustomMarketPurchaseButton.h"

namespace vantor {

void CustomMarketOfferView::Describe(engine::TypeBuilder& type) {
  type.Class<CustomMarketOfferView>("vantor.CustomMarketOfferView").Base<MarketOfferView>();
}

// One price that can still be taken keeps the offer open. An offer without prices counts as
// bought.
bool CustomMarketOfferView::IsAlreadyBought() const {
  return std::ranges::all_of(Model()->Prices,
                             [](const auto& price) { return CustomMarketPurchaseButton::IsUsedUp(*price); });
}

int CustomMarketOfferView::Quantity() const {
  const std::optional<Reward> reward = GetService<RewardService>()->GetReward(Model()->Content.front().item.resourceId);
  // IsEmpty is asked before front(), which needs an element. A first resource with a count of 50
  // gives 50; without a count the base decides.
  const bool isCountable = reward && !reward->IsEmpty() && reward->Resources().front()->Count();
  return isCountable ? *reward->Resources().front()->Count() : MarketOfferView::Quantity();
}

}  // namespace vantor
