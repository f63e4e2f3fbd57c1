#pragma once

#include "shop/views/MarketOfferView.h"

namespace vantor {

// A card that knows when there is nothing left to buy, each of its prices having been taken as often as it may be, and
// what the reward brings that stands behind the offer.
class CustomMarketOfferView : public MarketOfferView {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  bool IsAlreadyBought() const override;
  int Quantity() const override;
};

}  // namespace vantor
