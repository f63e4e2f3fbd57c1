/*
 * Sets up a subsection: its title, a lock overlay and the cards of its offers. Initialize resolves
 * the view by id, sets the overlay from the purchase requirement and lists the offers that have a
 * card. IsMatching and GetRectTransform pass ids on to those cards, which lets a section find an
 * offer through its subsections.
 */
#include "shop/views/MarketSubSectionView.h"

#include "core/log/ZelLog.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/views/Dressing.h"

namespace vantor {

void MarketSubSectionView::Describe(engine::TypeBuilder& type) {
  type.Class<MarketSubSectionView>("Zelkor.Market.MarketSubSectionView")
      .Base<AListItemView>()
      .Field("title", &MarketSubSectionView::title)
      .Option("Required")
      .Field("itemsContainer", &MarketSubSectionView::itemsContainer)
      .Option("Required")
      .Field("lockedOverlay", &MarketSubSectionView::lockedOverlay)
      .Option("Required");
}

engine::Task<> MarketSubSectionView::Initialize(engine::Ptr<MarketSubSectionData> subSection, bool isPreloading) {
  co_await ListItemView::Initialize(std::move(subSection), isPreloading);
  const MarketSubSectionDto& dto = Model()->Dto;
  const auto view = _templatedViewsService->TryGetView<MarketSubSectionViewDto>(dto.viewId);
  // Without a view the call ends here, so the title, overlay and offers are not updated.
  if (!view) co_return ZelLog::Error("Couldn't find subSection view with id " + dto.viewId, this);
  ShowText(title, view->title);
  // The overlay only covers the subsection; its offers are still listed when the requirement
  // fails.
  lockedOverlay->SetActive(!_requirementsService->GetValidity(dto.purchaseRequirementId).IsValid);
  // A copy, since the filter below must not remove offers from the shared model.
  std::vector<engine::Ptr<MarketOfferData>> offers = Model()->Offers;
  // The card id chooses the view for each item, so an offer without one can't be drawn here. Of
  // five offers with two empty ids, three are listed.
  std::erase_if(offers, [](const auto& offer) { return offer->Dto.viewPurchaseCardId.empty(); });
  co_await _offersController->Initialize(
      {.models = std::move(offers),
       .payload = isPreloading,
       .container = itemsContainer,
       .viewIdGetter = [](const MarketOfferData& offer) { return offer.Dto.viewPurchaseCardId; }});
}

bool MarketSubSectionView::IsMatching(std::string_view id) const {
  return ListItemView::IsMatching(id) || _offersController->HasMatch(id);
}

// Falls back to the subsection's own rectangle even for an id that matches nothing, so ask
// IsMatching first.
engine::Ref<engine::RectTransform> MarketSubSectionView::GetRectTransform(std::string_view id) {
  return _offersController->HasMatch(id) ? _offersController->GetRectTransform(id) : RectTransform();
}

}  // namespace vantor
