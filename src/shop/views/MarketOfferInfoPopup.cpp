/*
 * Registers the info popup with the type system, under IPopup as its base.
 */
#include "shop/views/MarketOfferInfoPopup.h"

#include "engine/types/Describe.h"

namespace vantor {

void MarketOfferInfoPopup::Describe(engine::TypeBuilder& type) {
  type.Class<MarketOfferInfoPopup>("Zelkor.Market.MarketOfferInfoPopup").Base<IPopup>();
}

}  // namespace vantor
