#pragma once

#include "core/services/ServicesManager.h"
#include "shop/offers/MarketPurchaseData.h"
#include "ui/lists/ListView.h"

namespace engine {
class Label;
}

namespace vantor {

class AddressableImage;
class ButtonView;
class MarketService;
class TemplatedViewsService;
class TimerView;

// An offer outside the shop: a picture that leads to its popup.
class MarketOfferWidgetView : public ListItemView<MarketOfferData> {
 public:
  static void Describe(engine::TypeBuilder& type);

  using ListItemView::Initialize;
  engine::Task<> Initialize(engine::Ptr<MarketOfferData> offer, bool isPreloading) override;
  void Dispose() override;
  void OnDestroy() override { Dispose(); }

 protected:
  virtual void OnWidgetClicked();

 private:
  engine::Ref<ButtonView> button;
  engine::Ref<AddressableImage> illustration;
  engine::Ref<engine::Label> titleText;
  engine::Ref<TimerView> timerView;
  CachedService<MarketService> _marketService;
  CachedService<TemplatedViewsService> _templatedViewsService;
  engine::Ptr<MarketPurchaseData> _purchaseData;  // none before players see it
  engine::Subscription _clicks;
};

// The widgets of all offers that have one, for any screen.
class MarketHomeWidgetsView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  virtual void Dispose() { _offerWidgetsViewController->Dispose(); }
  virtual engine::Task<> Initialize(bool isPreloading);
  void OnDestroy() override { Dispose(); }

 protected:
  // Whether there are any.
  virtual engine::Task<bool> InitializeIfShouldShow(bool isPreloading);

 private:
  engine::Ref<engine::RectTransform> offerWidgetsContainer;
  CachedService<MarketService> _marketService;
  using Widgets = ListViewController<MarketOfferData, MarketOfferWidgetView>;
  const engine::Ptr<Widgets> _offerWidgetsViewController = engine::New<Widgets>();
};

}  // namespace vantor
