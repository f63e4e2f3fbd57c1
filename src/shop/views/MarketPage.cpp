/*
 * Shows the shop's sections in a scrolling list and scrolls to the item that the config asks for.
 * Activate draws the page once and waits for it; after that, changes of the offers draw it again
 * through the same UpdateViewAsync, without waiting.
 */
#include "shop/views/MarketPage.h"

#include "core/log/ZelLog.h"
#include "core/objects/ScrollRectExtensions.h"
#include "engine/interface/ScrollView.h"
#include "engine/types/Describe.h"
#include "shop/offers/MarketService.h"

namespace vantor {

void MarketPage::Describe(engine::TypeBuilder& type) {
  type.Class<MarketPage>("Zelkor.Market.MarketPage")
      .Base<IPage>()
      .Field("scrollRect", &MarketPage::scrollRect)
      .Option("Required");
}

engine::Task<bool> MarketPage::Activate() {
  co_await IPage::Activate();
  Listen(_marketService->OnOffersChanged, this, &MarketPage::UpdateView);  // also while the templates come
  try {
    co_await UpdateViewAsync();
  } catch (const engine::CancelledError&) {  // the game begins anew
  } catch (...) {                            // one offer that can't be shown doesn't close the shop
    ZelLog::Exception(std::current_exception());
  }
  // Only after the list is drawn, as the item's place is asked from its controller. Later updates
  // don't come here, so they don't pull the page back to this item.
  if (!config->ItemToFocusOn.empty()) FocusOn(config->ItemToFocusOn);
  co_return true;
}

engine::Task<> MarketPage::UpdateViewAsync() {
  // The sections are asked for anew at each call, so a redraw takes in offers that have come or
  // gone.
  return _sectionsController->Initialize(
      {.models = _marketService->Sections(),
       .payload = config->IsPreloading,
       .container = scrollRect->Content(),
       .viewIdGetter = [](const MarketSectionData& section) { return section.Dto.viewId; }});
}

void MarketPage::FocusOn(const std::string& id) {
  if (const auto item = _sectionsController->GetRectTransform(id)) {
    ScrollToCenter(*scrollRect, *item);
  } else {
    ZelLog::Error("Couldn't find item with id " + id, this);
  }
}

}  // namespace vantor
