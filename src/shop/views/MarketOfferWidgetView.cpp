/*
 * Draws offers as small pictures for screens outside the shop, and opens an offer's popup when its
 * picture is tapped. The strip takes the visible offers that name a widget template, hands them to
 * a list, and shows its container only if any are left. Each widget reports an impression once it
 * is drawn for players, and keeps the answer so that a later tap carries the same analytics
 * context.
 */
#include "shop/views/MarketOfferWidgetView.h"

#include "core/log/ZelLog.h"
#include "core/objects/RectTransformExtensions.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "shop/offers/MarketService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/views/Dressing.h"
#include "ui/buttons/TimerView.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"

namespace vantor {

using engine::Ptr;

// The four parts are Required, and Initialize uses them without a test.
void MarketOfferWidgetView::Describe(engine::TypeBuilder& type) {
  type.Class<MarketOfferWidgetView>("Zelkor.Market.MarketOfferWidgetView")
      .Base<AListItemView>()
      .Field("button", &MarketOfferWidgetView::button)
      .Option("Required")
      .Field("illustration", &MarketOfferWidgetView::illustration)
      .Option("Required")
      .Field("titleText", &MarketOfferWidgetView::titleText)
      .Option("Required")
      .Field("timerView", &MarketOfferWidgetView::timerView)
      .Option("Required");
}

engine::Task<> MarketOfferWidgetView::Initialize(Ptr<MarketOfferData> offer, bool isPreloading) {
  co_await ListItemView::Initialize(std::move(offer), isPreloading);
  // Checked before the offer is read, as the lines below go straight through Model().
  if (!Model()) co_return ZelLog::Error("Widget view initialized with null offerData", this);
  const std::string& viewId = Model()->Dto.viewWidgetId;
  const auto view = _templatedViewsService->TryGetView<MarketOfferWidgetViewDto>(viewId);
  if (!view) co_return ZelLog::Error("Couldn't find widget view with id " + viewId, this);
  // A preloaded widget isn't seen yet, so it counts no impression. This stands after the template
  // check, so a widget that can't be drawn counts none either. The offer must have at least one
  // price, for the first one is reported.
  if (!isPreloading) {
    _purchaseData = _marketService->SendOfferImpression(Model(), Model()->Prices.front(), {{"location", "widget"}}, {});
  }
  // Without an address the picture stays as it is in the template.
  if (!view->mainSpriteAddress.empty()) illustration->SetSprite(view->mainSpriteAddress);
  titleText->SetText(view->title);
  timerView->Initialize(Model()->RequirementValidity.ValidityTimestamp);
  _clicks = button->OnClick.Subscribe(this, &MarketOfferWidgetView::OnWidgetClicked);
}

void MarketOfferWidgetView::Dispose() {
  _clicks.Dispose();
  if (timerView) timerView->Dispose();
  // A widget that is used again must not pass on the context of its former offer.
  _purchaseData = nullptr;
}

void MarketOfferWidgetView::OnWidgetClicked() {
  // The purchase popup is optional in an offer, and without one there is nowhere to lead to; a
  // subclass can then take the tap elsewhere.
  if (Model()->Dto.viewPurchasePopupId.empty()) {
    return ZelLog::Error(
        "This offer has no purchase popup so the game should override OnWidgetClicked in MarketOfferWidgetView to "
        "handle redirecting to the shop",
        this);
  }
  _marketService->ShowOfferPopup(Model(),
                                 _purchaseData ? _purchaseData->Context.AnalyticsContext() : AnalyticsContext(),
                                 GetCenter(*RectTransform()));
}

// --- MarketHomeWidgetsView ---

void MarketHomeWidgetsView::Describe(engine::TypeBuilder& type) {
  type.Class<MarketHomeWidgetsView>("Zelkor.Market.MarketHomeWidgetsView")
      .Base<Component>()
      .Field("offerWidgetsContainer", &MarketHomeWidgetsView::offerWidgetsContainer)
      .Option("Required");
}

engine::Task<> MarketHomeWidgetsView::Initialize(bool isPreloading) {
  const bool shouldShow = co_await InitializeIfShouldShow(isPreloading);
  // Runs after the list is filled, so the strip doesn't appear half empty. Without offers it hides
  // the container, even if it was shown before.
  if (offerWidgetsContainer) offerWidgetsContainer->Owner().SetActive(shouldShow);
}

engine::Task<bool> MarketHomeWidgetsView::InitializeIfShouldShow(bool isPreloading) {
  std::vector<Ptr<MarketOfferData>> offers = _marketService->VisibleOffers();
  // Works on a local vector, so what is taken out here stays with the service.
  std::erase_if(offers, [](const auto& offer) { return offer->Dto.viewWidgetId.empty(); });
  // Leaves before the list is touched: widgets from an earlier call remain, but in a container
  // that Initialize hides.
  if (offers.empty()) co_return false;
  co_await _offerWidgetsViewController->Initialize(
      {.models = std::move(offers),
       .payload = isPreloading,
       .container = offerWidgetsContainer,
       .viewIdGetter = [](const MarketOfferData& offer) { return offer.Dto.viewWidgetId; }});
  co_return true;
}

}  // namespace vantor
