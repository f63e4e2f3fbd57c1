#pragma once

#include "shop/views/MarketOfferView.h"

namespace vantor {

// A card that knows when there is nothing left to buy: each of its prices was taken as often as it may be.
class CustomMarketOfferView : public MarketOfferView {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  bool IsAlreadyBought() const override;
};

}  // namespace vantor
