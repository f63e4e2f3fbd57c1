/*
 * Shows the offers of one sub-section as a list, pairing MarketOfferData with MarketOfferView
 * through a single list controller. Disposing the view passes straight on to that controller.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "shop/offers/MarketPurchaseData.h"
#include "shop/views/MarketOfferView.h"

namespace vantor {

// Offers that stand together on a page.
class MarketSubSectionView : public ListItemView<MarketSubSectionData> {
 public:
  static void Describe(engine::TypeBuilder& type);

  using ListItemView::Initialize;
  // This override would hide the base's other Initialize overloads, so the using line brings them
  // back.
  engine::Task<> Initialize(engine::Ptr<MarketSubSectionData> subSection, bool isPreloading) override;
  void Dispose() override { _offersController->Dispose(); }
  bool IsMatching(std::string_view id) const override;
  engine::Ref<engine::RectTransform> GetRectTransform(std::string_view id) override;

 private:
  engine::Ref<engine::Label> title;
  engine::Ref<engine::RectTransform> itemsContainer;
  engine::Ref<engine::SceneObject> lockedOverlay;
  CachedService<RequirementsService> _requirementsService;
  CachedService<TemplatedViewsService> _templatedViewsService;
  using Offers = ListViewController<MarketOfferData, MarketOfferView>;
  // Made together with the view and never replaced, so Dispose can call it without a null check.
  const engine::Ptr<Offers> _offersController = engine::New<Offers>();
};

}  // namespace vantor
