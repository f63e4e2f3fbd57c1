/*
 * Sets up a shop section: a title banner above a list of subsections. Initialize passes the
 * preloading flag down to the subsections, and lookups by id go down the same way, from the
 * section to its subsections and on to their offers.
 */
#include "shop/views/MarketSectionView.h"

#include "engine/types/Describe.h"
#include "shop/views/MarketTitleBanner.h"

namespace vantor {

void MarketSectionView::Describe(engine::TypeBuilder& type) {
  type.Class<MarketSectionView>("Zelkor.Market.MarketSectionView")
      .Base<AListItemView>()
      .Field("titleBanner", &MarketSectionView::titleBanner)
      .Option("Required")
      .Field("subSectionsContainer", &MarketSectionView::subSectionsContainer)
      .Option("Required");
}

engine::Task<> MarketSectionView::Initialize(engine::Ptr<MarketSectionData> section, bool isPreloading) {
  co_await ListItemView::Initialize(std::move(section), isPreloading);
  // The banner may ask for the time after this view is gone; the Ref then tests false and the
  // answer is -1, which stands for never.
  titleBanner->Initialize(*Model(),
                          [view = engine::Ref(this)] { return view ? view->GetNextRefreshTimestampMs() : -1; });
  co_await _subSectionsController->Initialize(
      {.models = Model()->SubSections,
       .payload = isPreloading,
       .container = subSectionsContainer,
       .viewIdGetter = [](const MarketSubSectionData& subSection) { return subSection.Dto.viewId; }});
}

void MarketSectionView::Dispose() {
  _subSectionsController->Dispose();
  if (titleBanner) titleBanner->Dispose();
}

bool MarketSectionView::IsMatching(std::string_view id) const {
  return ListItemView::IsMatching(id) || _subSectionsController->HasMatch(id);
}

// The innermost match wins: an offer's id gives the offer's rectangle, while the section's own id,
// or an unknown one, gives the section's.
engine::Ref<engine::RectTransform> MarketSectionView::GetRectTransform(std::string_view id) {
  return _subSectionsController->HasMatch(id) ? _subSectionsController->GetRectTransform(id) : RectTransform();
}

}  // namespace vantor
