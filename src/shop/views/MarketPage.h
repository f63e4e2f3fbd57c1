#pragma once

#include "shop/views/MarketSectionView.h"
#include "ui/views/Views.h"

namespace engine {
class ScrollView;
}

namespace vantor {

class MarketService;

struct MarketPageConfig : AAssetConfig {
  explicit MarketPageConfig(std::string itemToFocusOn = {}, bool isPreloading = false)
      : ItemToFocusOn(std::move(itemToFocusOn)), IsPreloading(isPreloading) {}
  std::string PrefabAddress() const override { return "UI/Pages/Market"; }
  bool IsReusable() const override { return true; }

  const std::string ItemToFocusOn;  // the id of a section, a sub-section or an offer to begin with; none for the top
  const bool IsPreloading;          // nobody sees it yet
};

// The shop: all that is on offer, by sections.
class MarketPage : public ZelTweenAnimatedPageView<MarketPageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override { _sectionsController->Dispose(); }
  virtual engine::Task<> UpdateViewAsync();

 private:
  void UpdateView() { UpdateViewAsync().Forget(); }
  void FocusOn(const std::string& id);

  engine::Ref<engine::ScrollView> scrollRect;
  CachedService<MarketService> _marketService;
  using Sections = ListViewController<MarketSectionData, MarketSectionView>;
  const engine::Ptr<Sections> _sectionsController = engine::New<Sections>();
};

}  // namespace vantor
