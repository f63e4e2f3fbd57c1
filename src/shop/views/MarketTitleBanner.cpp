/*
 * Paints a section's banner and its shadow and writes its title, all from the section view that is
 * looked up by the section's viewId. The overloads that take an end time start the timer first and
 * then go on to the common one, so the timer runs even if no view is found.
 */
#include "shop/views/MarketTitleBanner.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "engine/base/LogConsole.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/text/FontMaterial.h"
#include "engine/types/Describe.h"
#include "shop/offers/MarketPurchaseData.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "ui/buttons/TimerView.h"

namespace vantor {

void MarketTitleBanner::Describe(engine::TypeBuilder& type) {
  type.Class<MarketTitleBanner>("Zelkor.Market.MarketTitleBanner")
      .Base<Component>()
      .Field("title", &MarketTitleBanner::title)
      .Field("banner", &MarketTitleBanner::banner)
      .Option("Required")
      .Field("bannerShadow", &MarketTitleBanner::bannerShadow)
      .Option("Required")
      .Field("timer", &MarketTitleBanner::timer);
}

void MarketTitleBanner::Initialize(const MarketSectionData& section, int64_t endTimestampMs) {
  // The qualified name picks TimerView's own Initialize, for a fixed end. The overload below hands
  // the timer a function instead.
  if (timer) timer->TimerView::Initialize(endTimestampMs);
  Initialize(section);
}

void MarketTitleBanner::Initialize(const MarketSectionData& section, std::function<int64_t()> getEndTimestampMs) {
  if (timer) timer->Initialize(std::move(getEndTimestampMs));
  Initialize(section);
}

void MarketTitleBanner::Initialize(const MarketSectionData& section) {
  const std::string& viewId = section.Dto.viewId;
  const auto view = _templatedViewsService->TryGetView<MarketSectionViewDto>(viewId);
  // Without a view, the colours and the title stay as they were.
  if (!view) return engine::LogError("Couldn't find section view with id " + viewId);
  banner->SetColor(view->backgroundColor);
  bannerShadow->SetColor(view->backgroundShadowColor);
  if (!title) return;
  title->SetText(view->title);
  if (view->titleMaterialAddress.empty()) return;
  // The callback holds its own copy of the label reference instead of this, so it needs nothing
  // from the banner when the material arrives.
  AddressableAssetsUtility::LoadAsset<engine::FontMaterial>(
      view->titleMaterialAddress, engine::Ref(&title->Owner()),
      [label = title](engine::Ptr<engine::FontMaterial> material) { label->SetFontMaterial(std::move(material)); });
}

void MarketTitleBanner::Dispose() {
  if (timer) timer->Dispose();
}

}  // namespace vantor
