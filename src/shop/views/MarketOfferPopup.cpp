/*
 * Runs the popup in which an offer is bought. Activate looks up the view by the offer's id, fills
 * the template's parts from it, and has two controllers show the rewards and the purchase buttons.
 * The buttons report back through the callbacks of CreatePayload: the start of a purchase opens a
 * batch of queued popups, and its end closes the popup or the batch. If the offer stops being
 * valid meanwhile, the popup closes unanswered.
 */
#include "shop/views/MarketOfferPopup.h"

#include "core/log/ZelLog.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "shop/offers/MarketService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/views/Dressing.h"
#include "shop/views/MarketOfferBackground.h"
#include "ui/buttons/TimerView.h"
#include "ui/components/ButtonView.h"
#include "ui/images/AddressableImage.h"
#include "ui/views/UIService.h"

namespace vantor {

void MarketOfferPopup::Describe(engine::TypeBuilder& type) {
  type.Class<MarketOfferPopup>("Zelkor.Market.MarketOfferPopup")
      .Base<IPopup>()
      .Field("purchaseButtonsContainer", &MarketOfferPopup::purchaseButtonsContainer)
      .Option("Required")
      .Field("closeButton", &MarketOfferPopup::closeButton)
      .Option("Required")
      .Field("timerView", &MarketOfferPopup::timerView)
      .Field("mainIllustration", &MarketOfferPopup::mainIllustration)
      .Field("rewardsHolder", &MarketOfferPopup::rewardsHolder)
      .Option("Required")
      .Field("titleText", &MarketOfferPopup::titleText)
      .Field("subtitleText", &MarketOfferPopup::subtitleText)
      .Field("descriptionText", &MarketOfferPopup::descriptionText)
      .Field("offerBackground", &MarketOfferPopup::offerBackground);
}

engine::Task<bool> MarketOfferPopup::Activate() {
  co_await GameAnimatedPopupView::Activate();
  const MarketOfferData& offer = *config->OfferData;
  const std::string& viewId = offer.Dto.viewPurchasePopupId;
  const auto view = _templatedViewsService->TryGetView<MarketOfferPurchasePopupViewDto>(viewId);
  // Without a view there is nothing to show, so activation ends with false before any listener,
  // timer or button is set up.
  if (!view) {
    ZelLog::Error("Couldn't find offer popup view with id " + viewId, this);
    co_return false;
  }
  Listen(closeButton->OnClick, [this] { Close(false); });
  // The check runs as a routine of its own because it waits for a frame, which the event's handler
  // can't.
  Listen(_marketService->OnOffersChanged, [this] { StartRoutine(&MarketOfferPopup::CloseWhenGone).Forget(); });
  // The timer, like the other parts that aren't marked Required, may be missing from a template,
  // hence the test here and in Deactivate.
  if (timerView) timerView->Initialize(offer.RequirementValidity.ValidityTimestamp);
  ShowPicture(mainIllustration, view->mainSpriteAddress);
  ShowText(titleText, view->title);
  ShowText(subtitleText, view->subTitle);
  ShowText(descriptionText, view->description);
  if (offerBackground) offerBackground->Initialize(view->background);
  // Rewards and buttons are set up side by side, and activation reports true only when both are
  // done.
  co_await engine::WhenAll({_rewardsViewController->Show(view->subViews, rewardsHolder),
                            _purchaseButtonsController->Show(CreatePayload(), purchaseButtonsContainer)});
  co_return true;
}

void MarketOfferPopup::Deactivate() {
  if (timerView) timerView->Dispose();
  _purchaseButtonsController->Dispose();
}

// The position is copied into its getter, so the buttons get the one from the time the payload was
// made, whatever happens to the config.
MarketOfferPurchaseViewPayload MarketOfferPopup::CreatePayload() {
  return {.Offer = config->OfferData,
          .AnalyticsContext = config->AnalyticsContext,
          .SourcePositionGetter = [position = config->SourcePosition] { return position; },
          .IsInPopup = true,
          .OnPurchaseStarted = [popup = engine::Ref(this)] { popup->OnPurchaseStarted(); },
          .OnPurchaseCompleted =
              [popup = engine::Ref(this)](PurchaseStatus status) {
                // A purchase can outlast the popup; the reference is tested so that a late result
                // is dropped.
                if (popup) popup->OnPurchaseCompleted(status);
              }};
}

// What was paid late has been handed out without the popup. A purchase that ends here closes it by itself before that.
engine::Task<> MarketOfferPopup::CloseWhenGone() {
  co_await engine::NextFrame();
  // The handler isn't told which offer changed, so it looks at its own and stays open while that
  // one is valid.
  if (!config->OfferData->RequirementValidity.IsValid) CloseUnanswered();
}

// What the purchase brings is shown when it is over, or when the popup has gone.
void MarketOfferPopup::OnPurchaseStarted() {
  // A batch begun while the popup is leaving would not be ended by OnPurchaseCompleted, which
  // returns early in that case.
  if (!IsLeaving()) uiService->StartQueuingPopups();
}

void MarketOfferPopup::OnPurchaseCompleted(PurchaseStatus status) {
  // Comes before the test for leaving, so that whoever opened the popup hears of each result that
  // reaches it, even during closing.
  if (config->OnPurchaseCompleted) config->OnPurchaseCompleted(status);
  if (IsLeaving()) return;  // which has ended the batch
  if (status == PurchaseStatus::SUCCESS) return Close(true);
  // After a cancelled or failed purchase the popup stays open for another try, so the batch from
  // OnPurchaseStarted has to be ended here.
  uiService->FinishQueuingPopups().Forget();
}

}  // namespace vantor
