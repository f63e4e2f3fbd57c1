/*
 * Draws one price of an offer with the face that fits its payment type, and runs the purchase on a
 * click. Initialize finds the offer and its view, lets ShowFace pick the face, reports the
 * impression and connects the click; Buy then asks IsOpen and goes on to MakePurchase. Both halves
 * share _purchaseData: SendImpression fills it, MakePurchase needs it and Dispose clears it.
 * Redraw repeats Initialize with the current model and payload, once store products have loaded or
 * a purchase has succeeded.
 */
#include "shop/views/MarketPurchaseButton.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/interface/Button.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"
#include "shop/ads/AdsService.h"
#include "shop/offers/MarketService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/purchases/IAPService.h"
#include "shop/views/PriceDisplayers.h"
#include "ui/buttons/TimerView.h"

namespace vantor {

using engine::Ptr;

// Fields without Required may stay unset, so the code tests them for null; the Required ones are
// used untested. Change both sides together.
void MarketPurchaseButton::Describe(engine::TypeBuilder& type) {
  type.Class<MarketPurchaseButton>("Zelkor.Market.MarketPurchaseButton")
      .Base<AListItemView>()
      .Field("purchaseButtonTarget", &MarketPurchaseButton::purchaseButtonTarget)
      .Field("freePurchaseButton", &MarketPurchaseButton::freePurchaseButton)
      .Option("Required")
      .Field("rewardedPurchaseButton", &MarketPurchaseButton::rewardedPurchaseButton)
      .Option("Required")
      .Field("iapPurchaseButton", &MarketPurchaseButton::iapPurchaseButton)
      .Option("Required")
      .Field("currencyPriceDisplayer", &MarketPurchaseButton::currencyPriceDisplayer)
      .Option("Required")
      .Field("notAvailableButton", &MarketPurchaseButton::notAvailableButton)
      .Option("Required")
      .Field("notAvailableTimer", &MarketPurchaseButton::notAvailableTimer)
      .Field("timeLimitedPriceTimer", &MarketPurchaseButton::timeLimitedPriceTimer)
      .Field("discountPercentageDisplayer", &MarketPurchaseButton::discountPercentageDisplayer)
      .Field("notDiscountedPriceDisplayer", &MarketPurchaseButton::notDiscountedPriceDisplayer);
}

engine::Task<> MarketPurchaseButton::Initialize(Ptr<MarketOfferPriceDto> price,
                                                MarketOfferPurchaseViewPayload payload) {
  co_await ListItemView::Initialize(std::move(price), std::move(payload));
  // Price() dereferences Model(), so the base must have taken the model before this.
  const Ptr<MarketOfferData> offer = FindOffer();
  if (!offer) co_return;
  std::shared_ptr<const MarketOfferPriceViewDto> view;
  // An empty viewId is allowed and leaves view null. An id that can't be found ends the call
  // before it draws a face, sends an impression or connects the click.
  if (!Price().viewId.empty()) {
    view = _templatedViewsService->TryGetView<MarketOfferPriceViewDto>(Price().viewId);
    if (!view) {
      ZelLog::Error("Couldn't find offer view with id " + Price().viewId + " for price " + Price().priceId, this);
      co_return;
    }
  }
  ShowFace(view.get());
  // While preloading nobody sees the price, so _purchaseData is left for Buy to fill.
  if (!Payload().IsPreloading) SendImpression(offer);
  if (purchaseButtonTarget) purchaseButtonTarget->onClick.Add(this, &MarketPurchaseButton::OnPurchaseClicked);
}

void MarketPurchaseButton::Dispose() {
  if (purchaseButtonTarget) purchaseButtonTarget->onClick.Remove(this, &MarketPurchaseButton::OnPurchaseClicked);
  // TryCache can give nothing, and then there is no subscription to take back.
  if (const auto& iap = _iapService.TryCache()) {
    iap->Events()->RemoveOnProductsLoaded({this, &MarketPurchaseButton::Redraw});
  }
  // A purchase still under way reads this as the sign that the card was disposed of.
  _purchaseData = nullptr;
}

// Searches the service's present list, so an offer that has left it gives an empty pointer;
// Initialize and Buy both stop on that.
Ptr<MarketOfferData> MarketPurchaseButton::FindOffer() const {
  const auto& offers = _marketService->Offers();
  const auto offer = std::ranges::find(offers, Price().offerId, [](const auto& each) { return each->Id(); });
  if (offer != offers.end()) return *offer;
  ZelLog::Error("Could not find offer with id " + Price().offerId + " for price " + Price().priceId, this);
  return {};
}

bool MarketPurchaseButton::IsOpen() const {
  if (!Payload().Offer->RequirementValidity.IsValid) return false;  // it went while a finger was on its way
  const auto isValid = [this](const std::string& requirementId) {
    return _requirementsService->GetValidity(requirementId).IsValid;
  };
  // Web purchases skip the store and ad checks below, but still have to meet the price's own
  // requirement.
  const bool isPaidHere = !Price().IsWebPurchase();
  if (isPaidHere && Price().PaymentType() == MarketOfferPriceType::IAP &&
      !_iapService->IsProductAvailable(Price().iapProductId)) {
    return false;
  }
  if (isPaidHere && Price().PaymentType() == MarketOfferPriceType::REWARDED) {
    if (!_adsService->IsAdServiceReady()) return false;  // as on devices that are too small for ads
    const std::string& source = Payload().Offer->Dto.Source();
    const AdsPlacementDto* placement = _adsService->Settings().TryGetPlacementConfig(AD_TYPE::REWARDED, source);
    // Without a placement, ads are not limited. With one whose requirement fails, the price is
    // closed unless ads are skipped for this source; if they are, the last check decides.
    const bool isLimited = placement != nullptr && !isValid(placement->requirementId);
    if (isLimited && !_adsService->IsSkipped(AD_TYPE::REWARDED, source)) return false;  // the ad would be refused
  }
  return isValid(Price().purchaseRequirementId);
}

void MarketPurchaseButton::ShowFace(const MarketOfferPriceViewDto* view) {
  using enum MarketOfferPriceType;
  const RequirementValidity validity = _requirementsService->GetValidity(Price().purchaseRequirementId);
  // At most one face is on. A valid CURRENCY price shows just the currency displayer; an invalid
  // price of whatever type shows just notAvailableButton.
  const auto isShown = [&](MarketOfferPriceType type) { return validity.IsValid && Price().PaymentType() == type; };
  freePurchaseButton->SetActive(isShown(FREE));
  rewardedPurchaseButton->SetActive(isShown(REWARDED));
  iapPurchaseButton->Owner().SetActive(isShown(IAP));
  currencyPriceDisplayer->Owner().SetActive(isShown(CURRENCY));
  notAvailableButton->SetActive(!validity.IsValid);

  if (isShown(IAP)) {
    iapPurchaseButton->Initialize(Price().iapProductId);
    // Until then there is neither a price nor a sale.
    if (!_iapService->Events()->AreProductsLoaded()) {
      _iapService->Events()->AddOnProductsLoaded({this, &MarketPurchaseButton::Redraw});
    }
  }
  if (isShown(CURRENCY)) currencyPriceDisplayer->Initialize(Price().currency);
  // Both timers count to the same ValidityTimestamp: the end of a price that is valid, or the wait
  // for one that isn't. Without a view there is no template to pass.
  if (const auto& timer = validity.IsValid ? timeLimitedPriceTimer : notAvailableTimer) {
    timer->Initialize(validity.ValidityTimestamp, view != nullptr ? std::optional(view->timerTemplate) : std::nullopt);
  }
  if (discountPercentageDisplayer) discountPercentageDisplayer->Initialize(Price().discount);
  if (notDiscountedPriceDisplayer) notDiscountedPriceDisplayer->Initialize(Price().iapProductId, Price().discount);
}

// Neither caller waits for the result, hence Forget.
void MarketPurchaseButton::Redraw() { Initialize(Model(), Payload()).Forget(); }

// --- purchases ---

engine::Vector3 MarketPurchaseButton::SourcePosition() const {
  return Payload().SourcePositionGetter ? Payload().SourcePositionGetter() : engine::Vector3();
}

void MarketPurchaseButton::SendImpression(const Ptr<MarketOfferData>& offer) {
  _purchaseData = _marketService->SendOfferImpression(offer, Model(), Payload().AnalyticsContext, SourcePosition());
}

// Refusals and the popup detour also return GENERIC_FAILURE, so that status doesn't prove that a
// payment was tried.
engine::Task<PurchaseStatus> MarketPurchaseButton::Buy() {
  if (!IsOpen()) co_return PurchaseStatus::GENERIC_FAILURE;
  const Ptr<MarketOfferData> offer = FindOffer();
  if (!offer) co_return PurchaseStatus::GENERIC_FAILURE;
  const MarketOfferPurchaseViewPayload payload = Payload();  // the button may show something else by the end
  // Inside the popup IsInPopup is set, which keeps the popup's own button from opening it again.
  if (!payload.IsInPopup && !offer->Dto.viewPurchasePopupId.empty()) {
    AnalyticsContext context = payload.AnalyticsContext;
    context.AddParameter("location", "popup_offer_clicked");
    _marketService->ShowOfferPopup(offer, context, SourcePosition());
    co_return PurchaseStatus::GENERIC_FAILURE;
  }
  // MakePurchase dereferences _purchaseData, and a card initialized while preloading has none yet.
  if (!_purchaseData) SendImpression(offer);  // players see it now
  // The early exits are all above this line, so a reported start is followed by
  // OnPurchaseCompleted, even when the purchase throws.
  if (payload.OnPurchaseStarted) payload.OnPurchaseStarted();
  const engine::Task<PurchaseStatus> purchase = MakePurchase();
  // Waits for the end without passing on an exception; Result() is read only after success, and
  // other endings become GENERIC_FAILURE.
  co_await engine::Settled(purchase);
  const PurchaseStatus status =
      purchase.IsCompletedSuccessfully() ? purchase.Result() : PurchaseStatus::GENERIC_FAILURE;
  // Dispose clears _purchaseData, so a card removed during the purchase isn't set up again.
  if (status == PurchaseStatus::SUCCESS && _purchaseData) Redraw();  // it still shows the price
  if (payload.OnPurchaseCompleted) payload.OnPurchaseCompleted(status);
  co_return status;
}

// Needs _purchaseData, which Buy sees to. The position is read afresh, as the card may have moved
// since the impression.
engine::Task<PurchaseStatus> MarketPurchaseButton::MakePurchase() {
  _purchaseData->Context.SetSourcePosition(SourcePosition());
  co_return co_await _marketService->TryMakePurchase(_purchaseData);
}

// --- MarketPricesList ---

engine::Task<> MarketPricesList::Show(MarketOfferPurchaseViewPayload payload,
                                      engine::Ref<engine::RectTransform> container) {
  // The reference leads into the offer and is taken before payload is moved from; models also
  // comes ahead of payload in the list, and initializers run in that order.
  const auto& prices = payload.Offer->Prices;
  return Initialize({.models = prices,
                     .payload = std::move(payload),
                     .container = std::move(container),
                     .viewIdGetter = [](const MarketOfferPriceDto& price) { return price.viewId; }});
}

}  // namespace vantor
