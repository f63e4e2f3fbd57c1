/*
 * Drives a shop button from the price it shows and from what the player owns. Initialize hands the
 * price to the base, then subscribes to clicks and to changes of the price's resource; both lead
 * to UpdateStyles, which picks a style by CanBuy and the payment type. A click goes on to the
 * purchase only if CanBuy still holds, and otherwise gives feedback. The count view follows the
 * same resource by itself and shows how many times are left.
 */
#include "shop/views/CustomMarketPurchaseButton.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "screens/rewards/CurrencyPlate.h"
#include "shop/ads/AdActionData.h"
#include "shop/ads/IAdContext.h"
#include "shop/views/PriceDisplayers.h"
#include "ui/buttons/GameButton.h"
#include "ui/styles/Style.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

using engine::Ptr;
using enum MarketOfferPriceType;

void CustomMarketPurchaseButton::Describe(engine::TypeBuilder& type) {
  type.Class<CustomMarketPurchaseButton>("Meta.Shop.UI.CustomMarketPurchaseButton")
      .Base<MarketPurchaseButton>()
      .Field("_purchaseButton", &CustomMarketPurchaseButton::_purchaseButton)
      .Option("Required")
      .Field("_currencyStyle", &CustomMarketPurchaseButton::_currencyStyle)
      .Option("Required")
      .Field("_freeStyle", &CustomMarketPurchaseButton::_freeStyle)
      .Option("Required")
      .Field("_rewardedStyle", &CustomMarketPurchaseButton::_rewardedStyle)
      .Option("Required")
      .Field("_iapStyle", &CustomMarketPurchaseButton::_iapStyle)
      .Option("Required")
      .Field("_disabledStyle", &CustomMarketPurchaseButton::_disabledStyle)
      .Option("Required")
      .Field("_marketPurchaseCountView", &CustomMarketPurchaseButton::_marketPurchaseCountView)
      .Field("_currencyPriceBefore", &CustomMarketPurchaseButton::_currencyPriceBefore);
}

engine::Task<> CustomMarketPurchaseButton::Initialize(Ptr<MarketOfferPriceDto> price,
                                                      MarketOfferPurchaseViewPayload payload) {
  // Both arguments are moved away here, so everything below reads the price through Price(), and
  // only once the base has finished.
  co_await MarketPurchaseButton::Initialize(std::move(price), std::move(payload));
  UpdateStyles();
  _clicks = _purchaseButton->OnClick.Subscribe(this, &CustomMarketPurchaseButton::OnClicked);
  if (_marketPurchaseCountView) _marketPurchaseCountView->Initialize(Price());
  if (_currencyPriceBefore) _currencyPriceBefore->Initialize(Price());
  // Paying, earning or taking changes this resource, and with it whether the price can be paid, so
  // the style has to follow.
  _changes = _playerInventoryService->RegisterToItemChange(Price().currency.resourceId,
                                                           {this, &CustomMarketPurchaseButton::OnInventoryChanged});
}

// The subscriptions end before the base is disposed, so that no click or inventory change reaches
// a button that is half taken down.
void CustomMarketPurchaseButton::Dispose() {
  _clicks.Dispose();
  _changes.Dispose();
  MarketPurchaseButton::Dispose();
}

bool CustomMarketPurchaseButton::IsAvailableForPurchase() const {
  const ResourceItem& currency = Price().currency;
  const int owned = _playerInventoryService->GetQuantity(currency.resourceId);
  // The comparison turns round for limited prices. With a quantity of 3, a limited price is open
  // at 2 owned and shut at 3, while a price of 100 coins is shut at 99 and open at 100.
  return IsLimited(Price().PaymentType()) ? owned < currency.quantity : owned >= currency.quantity;
}

// Being short of currency doesn't count: a price of 100 coins with a valid requirement is not used
// up at 0 coins. A limited price with a quantity of 1 is, once 1 is owned.
bool CustomMarketPurchaseButton::IsUsedUp(const MarketOfferPriceDto& price) {
  // A requirement that isn't met closes the price whatever its payment type, so it is checked
  // before the limit.
  if (!GetService<RequirementsService>()->GetValidity(price.purchaseRequirementId).IsValid) return true;
  const ResourceItem& taken = price.currency;
  return IsLimited(price.PaymentType()) &&
         GetService<PlayerInventoryService>()->GetQuantity(taken.resourceId) >= taken.quantity;
}

void CustomMarketPurchaseButton::UpdateStyles() {
  const auto style = [&]() -> const Ptr<Style>& {
    // Comes before the payment type, so that even a free price looks disabled once its limit is
    // reached or the store is closed.
    if (!CanBuy()) return _disabledStyle;
    switch (Price().PaymentType()) {
      case FREE:
        return _freeStyle;
      case REWARDED:
        return _rewardedStyle;
      case IAP:
        return _iapStyle;
      case CURRENCY:
        return _currencyStyle;
    }
    // Reached only by a payment type outside the four cases.
    return _disabledStyle;
  };
  _purchaseButton->Stylizer()->ApplyStyle(style());
}

// Who can't pay sees why: the button shakes its head, and so does the plate of what is missing.
void CustomMarketPurchaseButton::OnClicked() {
  UpdateStyles();  // the store may have closed or opened
  if (CanBuy()) return OnPurchaseClicked();
  _purchaseButton->PlayWiggleFeedback();
  if (IsAvailableForPurchase()) return;  // it is closed for everybody
  // Empty when the resource is no currency with a key of its own; then the wiggle is the only
  // feedback.
  const auto currency = CurrencyKey::FromInventoryKey(Price().currency.resourceId);
  // For a limited price the player has too much of the counter, not too little, so no lack is
  // announced.
  if (!IsLimited(Price().PaymentType()) && currency) {
    GetService<EventDispatcherService>()->Raise(CurrencyLacked{*currency});
  }
}

engine::Task<PurchaseStatus> CustomMarketPurchaseButton::MakePurchase() {
  TryAddAdAnalyticData();
  co_return co_await MarketPurchaseButton::MakePurchase();
}

void CustomMarketPurchaseButton::TryAddAdAnalyticData() {
  // A purchase without ad data goes on to the base unchanged.
  if (!PurchaseData()->AdData) return;
  AnalyticsContext parameters;
  IAdContext::AddTo(parameters);
  PurchaseData()->AdData->adContext.AddToAnalyticsContext(parameters);
}

// --- MarketPurchaseCountView ---

void MarketPurchaseCountView::Describe(engine::TypeBuilder& type) {
  type.Class<MarketPurchaseCountView>("Meta.Shop.UI.MarketPurchaseCountView")
      .Base<Component>()
      .Field("_purchaseCountText", &MarketPurchaseCountView::_purchaseCountText)
      .Option("Required");
}

void MarketPurchaseCountView::Initialize(const MarketOfferPriceDto& price) {
  // Remembered only the first time. A second Initialize could find the label already red, and
  // would take that for its normal colour.
  if (!_color) _color = _purchaseCountText->Color();
  _currency = price.currency;
  _changes = _playerInventoryService->RegisterToItemChange(_currency.resourceId,
                                                           {this, &MarketPurchaseCountView::OnInventoryChanged});
  // The subscription reports only later changes, so the first number is written here.
  UpdatePurchaseCount();
}

void MarketPurchaseCountView::UpdatePurchaseCount() {
  // With a limit of 5 and 2 taken, 3 are left. With 7 taken the difference is -2, and the clamp
  // shows 0.
  const int left = std::max(0, _currency.quantity - _playerInventoryService->GetQuantity(_currency.resourceId));
  _purchaseCountText->SetText(std::to_string(left));
  _purchaseCountText->SetColor(left < 1 ? engine::Color{1, 0, 0, 1} : *_color);
}

}  // namespace vantor
