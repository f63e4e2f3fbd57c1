#pragma once

#include "shop/views/MarketSectionView.h"

namespace vantor {

// A section whose sign tells when the next day begins, if something in it comes again each day.
class CustomMarketSectionView : public MarketSectionView {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  int64_t GetNextRefreshTimestampMs() const override;

 private:
  bool HasDailyGoods() const;
};

}  // namespace vantor
