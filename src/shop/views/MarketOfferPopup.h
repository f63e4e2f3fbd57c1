/*
 * Joins the parts of an offer's popup: picture, texts, timer and close button, with one list for
 * the rewards and one for the prices. CreatePayload returns the same kind of payload that an
 * offer's card hands to its prices. Subclasses can change what happens at the start and at the end
 * of a purchase through the two virtual hooks.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "shop/offers/MarketOfferPopupConfig.h"
#include "shop/views/MarketPurchaseButton.h"
#include "shop/views/MarketRewardView.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace vantor {

class ButtonView;
class MarketOfferBackground;

// Tells all about an offer, and sells it. Its result is whether it was bought.
class MarketOfferPopup : public GameAnimatedPopupView<MarketOfferPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;
  virtual void OnPurchaseStarted();
  virtual void OnPurchaseCompleted(PurchaseStatus status);

 private:
  MarketOfferPurchaseViewPayload CreatePayload();
  engine::Task<> CloseWhenGone();

  engine::Ref<engine::RectTransform> purchaseButtonsContainer, rewardsHolder;
  engine::Ref<ButtonView> closeButton;
  engine::Ref<TimerView> timerView;
  engine::Ref<AddressableImage> mainIllustration;
  engine::Ref<engine::Label> titleText, subtitleText, descriptionText;
  engine::Ref<MarketOfferBackground> offerBackground;
  CachedService<MarketService> _marketService;
  CachedService<TemplatedViewsService> _templatedViewsService;
  // Both controllers are made with the popup and are const, so they stay the same objects for as
  // long as it lives.
  const engine::Ptr<MarketRewardsList> _rewardsViewController = engine::New<MarketRewardsList>();
  const engine::Ptr<MarketPricesList> _purchaseButtonsController = engine::New<MarketPricesList>();
};

}  // namespace vantor
