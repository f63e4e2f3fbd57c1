#include "shop/views/CustomMarketOfferView.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "shop/views/CustomMarketPurchaseButton.h"

namespace vantor {

void CustomMarketOfferView::Describe(engine::TypeBuilder& type) {
  type.Class<CustomMarketOfferView>("vantor.CustomMarketOfferView").Base<MarketOfferView>();
}

bool CustomMarketOfferView::IsAlreadyBought() const {
  return std::ranges::all_of(Model()->Prices,
                             [](const auto& price) { return CustomMarketPurchaseButton::IsUsedUp(*price); });
}

}  // namespace vantor
