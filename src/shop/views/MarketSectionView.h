#pragma once

#include "shop/views/MarketSubSectionView.h"

namespace vantor {

class MarketTitleBanner;

// A section of the shop's page.
class MarketSectionView : public ListItemView<MarketSectionData> {
 public:
  static void Describe(engine::TypeBuilder& type);

  using ListItemView::Initialize;
  engine::Task<> Initialize(engine::Ptr<MarketSectionData> section, bool isPreloading) override;
  void Dispose() override;
  bool IsMatching(std::string_view id) const override;
  engine::Ref<engine::RectTransform> GetRectTransform(std::string_view id) override;

 protected:
  // When there is something new, for the countdown on the sign. -1 for never.
  virtual int64_t GetNextRefreshTimestampMs() const { return -1; }

 private:
  engine::Ref<MarketTitleBanner> titleBanner;
  engine::Ref<engine::RectTransform> subSectionsContainer;
  using SubSections = ListViewController<MarketSubSectionData, MarketSubSectionView>;
  const engine::Ptr<SubSections> _subSectionsController = engine::New<SubSections>();
};

}  // namespace vantor
