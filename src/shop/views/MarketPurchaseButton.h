#pragma once

#include "core/services/ServicesManager.h"
#include "shop/offers/MarketPurchaseData.h"
#include "ui/lists/ListView.h"

namespace engine {
class Button;
}

namespace vantor {

class AdsService;
class IAPService;
class MarketCurrencyPriceDisplayer;
class MarketDiscountPercentageDisplayer;
class MarketIapPriceDisplayer;
class MarketNotDiscountedPriceDisplayer;
class MarketService;
class RequirementsService;
class TemplatedViewsService;
class TimerView;
struct MarketOfferPriceViewDto;

// Shows one price of an offer, and sells the offer for it. An offer with a popup of its own is sold there.
class MarketPurchaseButton : public ListItemView<MarketOfferPriceDto, MarketOfferPurchaseViewPayload> {
 public:
  static void Describe(engine::TypeBuilder& type);

  using ListItemView::Initialize;
  engine::Task<> Initialize(engine::Ptr<MarketOfferPriceDto> price, MarketOfferPurchaseViewPayload payload) override;
  void Dispose() override;
  void OnDestroy() override { Dispose(); }

 protected:
  // No routine: a purchase may remove the card that it was made from, and goes on.
  engine::Task<PurchaseStatus> Buy();
  void OnPurchaseClicked() { Buy().Forget(); }
  virtual engine::Task<PurchaseStatus> MakePurchase();

  const MarketOfferPriceDto& Price() const { return *Model(); }
  // Whether the price can be paid at present, by those who have enough.
  bool IsOpen() const;
  const engine::Ptr<MarketPurchaseData>& PurchaseData() const { return _purchaseData; }

 private:
  engine::Ptr<MarketOfferData> FindOffer() const;
  void ShowFace(const MarketOfferPriceViewDto* view);
  void SendImpression(const engine::Ptr<MarketOfferData>& offer);
  engine::Vector3 SourcePosition() const;
  void Redraw();

  engine::Ref<engine::Button> purchaseButtonTarget;
  engine::Ref<engine::SceneObject> freePurchaseButton, rewardedPurchaseButton;
  engine::Ref<MarketIapPriceDisplayer> iapPurchaseButton;
  engine::Ref<MarketCurrencyPriceDisplayer> currencyPriceDisplayer;
  engine::Ref<engine::SceneObject> notAvailableButton;
  engine::Ref<TimerView> notAvailableTimer, timeLimitedPriceTimer;
  engine::Ref<MarketDiscountPercentageDisplayer> discountPercentageDisplayer;
  engine::Ref<MarketNotDiscountedPriceDisplayer> notDiscountedPriceDisplayer;

  CachedService<MarketService> _marketService;
  CachedService<RequirementsService> _requirementsService;
  CachedService<TemplatedViewsService> _templatedViewsService;
  CachedService<AdsService> _adsService;
  CachedService<IAPService> _iapService;
  engine::Ptr<MarketPurchaseData> _purchaseData;  // none before players see the price
};

// The prices of an offer, a button for each.
class MarketPricesList
    : public ListViewController<MarketOfferPriceDto, MarketPurchaseButton, MarketOfferPurchaseViewPayload> {
 public:
  engine::Task<> Show(MarketOfferPurchaseViewPayload payload, engine::Ref<engine::RectTransform> container);
};

}  // namespace vantor
