#include "shop/prompts/ShopPrompts.h"

#include "core/log/ZelLog.h"
#include "engine/types/Describe.h"
#include "shop/offers/MarketService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"

namespace vantor {

using engine::Ptr;
using engine::Task;

void MarketIncentivePromptController::Describe(engine::TypeBuilder& type) {
  type.Class<MarketIncentivePromptController>("Zelkor.Market.MarketIncentivePromptController")
      .Base<IPromptController>();
}

Task<Ptr<MarketIncentivePromptController::Item>> MarketIncentivePromptController::GetNextTypedItemToShow() {
  for (const Ptr<MarketOfferData>& offer : _marketService->VisibleOffers()) {
    const std::string& viewId = offer->Dto.viewPurchasePopupId;
    if (viewId.empty()) continue;
    const auto view = _templatedViewsService->TryGetView<MarketOfferPurchasePopupViewDto>(viewId);
    if (!view) {
      ZelLog::Error("Couldn't find offer popup view with id " + viewId);
      continue;
    }
    co_return TryGetPromptItemIfNotInQueue(engine::New<Config>(
        view->prefabAddress, offer, AnalyticsContext{{"location", "incentive_popup"}}, engine::Vector3()));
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
  PopupBatch rewards(_uiService.Cache());
  _marketService->ProcessPendingPurchases();
  co_await rewards.Finish();
  co_return false;
}

}  // namespace vantor
