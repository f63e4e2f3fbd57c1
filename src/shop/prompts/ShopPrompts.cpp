/*
 * Finds out whether the shop has something to prompt the player with, and gives null when it
 * hasn't. One controller looks for a visible offer with a popup, the other for purchases waiting
 * to be collected.
 */
#include "shop/prompts/ShopPrompts.h"

#include "engine/types/Describe.h"
#include "shop/offers/MarketService.h"

namespace vantor {

using engine::Ptr;
using engine::Task;

void MarketIncentivePromptController::Describe(engine::TypeBuilder& type) {
  type.Class<MarketIncentivePromptController>("Zelkor.Market.MarketIncentivePromptController")
      .Base<IPromptController>();
}

Task<Ptr<MarketIncentivePromptController::Item>> MarketIncentivePromptController::GetNextTypedItemToShow() {
  for (const Ptr<MarketOfferData>& offer : _marketService->VisibleOffers()) {
    if (offer->Dto.viewPurchasePopupId.empty()) continue;
    // An offer whose popup can't be found is passed over. The first popup found ends the search,
    // whatever the queue says about it.
    if (auto popup = _marketService->FindOfferPopup(offer, {{"location", "incentive_popup"}}, {})) {
      co_return TryGetPromptItemIfNotInQueue(std::move(popup));
    }
  }
  co_return nullptr;
}

void MarketRecoveryPromptController::Describe(engine::TypeBuilder& type) {
  type.Class<MarketRecoveryPromptController>("Zelkor.Market.MarketRecoveryPromptController").Base<IPromptController>();
}

Task<Ptr<PromptItem>> MarketRecoveryPromptController::GetNextTypedItemToShow() {
  co_return _marketService->HasPendingPurchasesToCollect() ? engine::New<PromptItem>(Type()) : nullptr;
}

// The rewards come one after another.
Task<bool> MarketRecoveryPromptController::ShowTypedItem(Ptr<PromptItem> item) {
  // Has to stand before the purchases are processed, so that Finish can wait for the popups they
  // raise.
  PopupBatch rewards(_uiService.Cache());
  _marketService->ProcessPendingPurchases();
  co_await rewards.Finish();
  co_return false;
}

}  // namespace vantor
