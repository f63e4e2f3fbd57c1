/*
 * Fills an offer's card from the offer and from the view template that it names, then keeps the
 * card in step with time and purchases. Initialize draws the texts, picture and timer first and
 * the lists of prices and rewards last. The prices get a payload of callbacks through which a
 * purchase reports back to the card, if it still exists. When the timer ends and a new period has
 * begun, the card runs Initialize again on itself, so drawing has to work on a card that is
 * already drawn.
 */
#include "shop/views/MarketOfferView.h"

#include "core/log/ZelLog.h"
#include "core/objects/RectTransformExtensions.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/views/Dressing.h"
#include "shop/views/MarketOfferBackground.h"
#include "shop/views/MarketOfferInfoPopup.h"
#include "shop/views/MarketPurchaseButton.h"
#include "shop/views/MarketRewardView.h"
#include "ui/buttons/TimerView.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"
#include "ui/views/UIService.h"

namespace vantor {

using engine::New;
using engine::Ptr;
using engine::Ref;

// The strings are the names by which a template binds its parts. _rewardsHolder, _sourceTransform,
// _infoButton and _alreadyBoughtAnimator aren't Required, so the code tests them before use; keep
// such a test when one is used elsewhere.
void MarketOfferView::Describe(engine::TypeBuilder& type) {
  type.Class<MarketOfferView>("Zelkor.Market.MarketOfferView")
      .Base<AListItemView>()
      .Field("_background", &MarketOfferView::_background)
      .Option("Required")
      .Field("_titleText", &MarketOfferView::_titleText)
      .Option("Required")
      .Field("_subTitleText", &MarketOfferView::_subTitleText)
      .Field("_quantityText", &MarketOfferView::_quantityText)
      .Field("_mainProductImage", &MarketOfferView::_mainProductImage)
      .Option("Required")
      .Field("_rewardsHolder", &MarketOfferView::_rewardsHolder)
      .Field("_sourceTransform", &MarketOfferView::_sourceTransform)
      .Field("_purchaseButtonsContainer", &MarketOfferView::_purchaseButtonsContainer)
      .Option("Required")
      .Field("_infoButton", &MarketOfferView::_infoButton)
      .Field("_timerView", &MarketOfferView::_timerView)
      .Option("Required")
      .Field("_alreadyBoughtAnimator", &MarketOfferView::_alreadyBoughtAnimator);
}

MarketOfferView::MarketOfferView()
    : _pricesController(New<MarketPricesList>()), _rewardsController(New<MarketRewardsList>()) {}
MarketOfferView::~MarketOfferView() = default;

engine::Task<> MarketOfferView::Initialize(Ptr<MarketOfferData> newOffer, bool isPreloading) {
  // The base comes first, for Model() is read right after it.
  co_await ListItemView::Initialize(std::move(newOffer), isPreloading);
  const MarketOfferData& offer = *Model();
  const std::string& viewId = offer.Dto.viewPurchaseCardId;
  const auto view = _templatedViewsService->TryGetView<MarketOfferPurchaseCardViewDto>(viewId);
  // With an unknown template the card keeps what it showed, and starts neither timer nor lists.
  // The task ends without an exception, so whoever awaits it goes on.
  if (!view) co_return ZelLog::Error("Couldn't find offer view with id " + viewId, this);
  _background->Initialize(view->background);
  ShowText(_titleText, view->title);
  ShowText(_subTitleText, view->subTitle);
  ShowText(_quantityText, engine::Format(view->quantityTextTemplate, Quantity()));
  ShowPicture(_mainProductImage, view->mainSpriteAddress);
  StartTimer(view->timerTextTemplate);

  const bool isBought = IsAlreadyBought();
  // The prices and the mark of what is bought exclude each other: exactly one of them is active,
  // where the card has a mark.
  _purchaseButtonsContainer->Owner().SetActive(!isBought);
  if (_alreadyBoughtAnimator) _alreadyBoughtAnimator->Owner().SetActive(isBought);
  if (_infoButton) {
    // Hidden too when the offer names no info popup, since OpenInfoPopup would find no template
    // for it.
    _infoButton->Owner().SetActive(!isBought && !offer.Dto.viewInfoPopupId.empty());
    // One member holds the subscription, so a card that is drawn again doesn't open two popups for
    // one tap.
    _infoClicks = _infoButton->OnClick.Subscribe(this, &MarketOfferView::OpenInfoPopup);
  }

  std::vector<engine::TaskBase> lists{_pricesController->Show(CreatePayload(), _purchaseButtonsContainer)};
  if (_rewardsHolder) lists.push_back(_rewardsController->Show(view->subViews, _rewardsHolder));
  // Waits for both lists together, so the card is ready only when its prices and its rewards are.
  co_await engine::WhenAll(std::move(lists));
}

// A purchase may take the card away. What it brings is shown when it is over in either case.
MarketOfferPurchaseViewPayload MarketOfferView::CreatePayload() {
  // The two callbacks share this slot: the first fills it, the second empties it. It belongs to
  // them and not to the card, so it outlives a card that goes during the purchase.
  const auto popups = std::make_shared<std::unique_ptr<PopupBatch>>();
  return {
      .Offer = Model(),
      .SourcePositionGetter = [source = _sourceTransform] { return source ? GetCenter(*source) : engine::Vector3(); },
      .IsPreloading = Payload(),
      .OnPurchaseStarted = [popups, ui = _uiService.Cache()] { *popups = std::make_unique<PopupBatch>(ui); },
      .OnPurchaseCompleted =
          [popups, card = Ref(this)](PurchaseStatus status) {
            // Moved into a local, the batch ends when this callback does, after the card has had
            // its turn. That happens without a card as well.
            const auto untilShown = std::move(*popups);
            if (card) card->OnPurchaseCompleted(status);
          }};
}

// Of the offer, or of the first of its prices.
int64_t MarketOfferView::EndTimestampMs() const {
  // Gathers how long each price's own requirement stays as it is, to set the merged result against
  // the offer's.
  std::vector<RequirementValidity> prices;
  for (const auto& price : Model()->Prices) {
    prices.push_back(_requirementsService->GetValidity(price->purchaseRequirementId));
  }
  const int64_t end = Model()->RequirementValidity.ValidityTimestamp;
  const int64_t pricesEnd = RequirementValidity::OrMerge(prices).ValidityTimestamp;
  // Negative means never, so it must not win as the smaller number. An offer at 800 with prices at
  // 500 gives 500, 300 with 500 gives 300, -1 with 500 gives 500, and 300 with -1 gives 300.
  return end < 0 || (pricesEnd >= 0 && pricesEnd < end) ? pricesEnd : end;
}

void MarketOfferView::StartTimer(const std::string& textTemplate) {
  // Kept for OnTimerEnded, which has to tell a new end from the one that has just passed.
  _shownEndMs = EndTimestampMs();
  _timerView->Initialize(_shownEndMs, textTemplate);
  _timerEnds = _timerView->OnTimerEnded.Subscribe(this, &MarketOfferView::OnTimerEnded);
}

// What was sold out may be there again.
void MarketOfferView::OnTimerEnded() {
  // The same end means that nothing new has begun, and drawing again would only start a timer for
  // a moment that is past. Nobody awaits the new drawing.
  if (EndTimestampMs() != _shownEndMs) Initialize(Model(), Payload()).Forget();
}

void MarketOfferView::Dispose() {
  _pricesController->Dispose();
  _infoClicks.Dispose();
  _timerEnds.Dispose();
  // OnDestroy comes here too, when the timer may already be gone.
  if (_timerView) _timerView->Dispose();
}

void MarketOfferView::OpenInfoPopup() {
  const std::string& viewId = Model()->Dto.viewInfoPopupId;
  const auto view = _templatedViewsService->TryGetView<MarketOfferInfoPopupViewDto>(viewId);
  if (!view) return ZelLog::Error("Couldn't find offer info popup view with id " + viewId, this);
  _uiService->EnqueuePopup(New<MarketOfferInfoPopupConfig>(view->prefabAddress, Model()));
}

void MarketOfferView::OnPurchaseCompleted(PurchaseStatus status) {
  // IsAlreadyBought is false unless a subclass says otherwise, so a plain offer that can be bought
  // again plays nothing.
  if (status != PurchaseStatus::SUCCESS || !_alreadyBoughtAnimator || !IsAlreadyBought()) return;
  _alreadyBoughtAnimator->Owner().SetActive(true);
  _alreadyBoughtAnimator->Play();
}

}  // namespace vantor
