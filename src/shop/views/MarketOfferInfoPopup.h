/*
 * Pairs an info popup with the config that opens it: the config names the prefab and carries the
 * offer, and the popup adds no behaviour to its animated base.
 */
#pragma once

#include "shop/offers/MarketPurchaseData.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace vantor {

struct MarketOfferInfoPopupConfig : AAssetConfig {
  MarketOfferInfoPopupConfig(std::string prefabAddress, engine::Ptr<MarketOfferData> offer)
      : OfferData(std::move(offer)), _prefabAddress(std::move(prefabAddress)) {}
  std::string PrefabAddress() const override { return _prefabAddress; }
  // The prefab address differs from config to config, and so does the offer.
  bool IsReusable() const override { return false; }

  const engine::Ptr<MarketOfferData> OfferData;

 private:
  const std::string _prefabAddress;
};

// What there is to know about an offer stands in its template.
class MarketOfferInfoPopup : public GameAnimatedPopupView<MarketOfferInfoPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
};

}  // namespace vantor
