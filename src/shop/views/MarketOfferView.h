/*
 * Declares the card that shows one offer in a list, with its prices, rewards and timer. Initialize
 * draws it and may be called again for the same card; Dispose lets go of the clicks, the timer and
 * the prices. Subclasses decide through the virtual methods what counts as bought, how much is
 * shown and what follows a purchase.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "shop/offers/MarketPurchaseData.h"
#include "ui/lists/ListView.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class AddressableImage;
class ButtonView;
class MarketOfferBackground;
class MarketPricesList;
class MarketRewardsList;
class RequirementsService;
class TemplatedViewsService;
class TimerView;
class UIService;

// The card of an offer on the shop's page.
class MarketOfferView : public ListItemView<MarketOfferData> {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Defined in the source file, because the two list controllers are only declared here and
  // creating them needs their full types.
  MarketOfferView();
  ~MarketOfferView() override;

  using ListItemView::Initialize;
  engine::Task<> Initialize(engine::Ptr<MarketOfferData> offer, bool isPreloading) override;
  void Dispose() override;
  // A card that was disposed of before it is destroyed goes through Dispose twice, so that has to
  // bear a second call.
  void OnDestroy() override { Dispose(); }

 protected:
  // True hides the prices and the info button and shows the mark of what is bought.
  virtual bool IsAlreadyBought() const { return false; }
  // How much the offer brings, for its text.
  virtual int Quantity() const { return Model()->Content.front().item.quantity; }
  virtual void OpenInfoPopup();
  virtual void OnPurchaseCompleted(PurchaseStatus status);

 private:
  MarketOfferPurchaseViewPayload CreatePayload();
  int64_t EndTimestampMs() const;  // -1 for never
  void StartTimer(const std::string& textTemplate);
  void OnTimerEnded();

  engine::Ref<MarketOfferBackground> _background;
  engine::Ref<engine::Label> _titleText, _subTitleText, _quantityText;
  engine::Ref<AddressableImage> _mainProductImage;
  engine::Ref<engine::RectTransform> _rewardsHolder;  // for what is in the offer, one by one
  engine::Ref<engine::RectTransform> _sourceTransform;
  engine::Ref<engine::RectTransform> _purchaseButtonsContainer;
  engine::Ref<ButtonView> _infoButton;
  engine::Ref<TimerView> _timerView;
  engine::Ref<engine::FeedbackPlayer> _alreadyBoughtAnimator;
  CachedService<RequirementsService> _requirementsService;
  CachedService<TemplatedViewsService> _templatedViewsService;
  CachedService<UIService> _uiService;
  const engine::Ptr<MarketPricesList> _pricesController;
  const engine::Ptr<MarketRewardsList> _rewardsController;
  // They end with Dispose, or when drawing again puts new ones in their place.
  engine::Subscription _infoClicks, _timerEnds;
  // The end for which the timer was last started, as EndTimestampMs gave it.
  int64_t _shownEndMs = -1;
};

}  // namespace vantor
