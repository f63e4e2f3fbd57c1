/*
 * Carries what one purchase popup needs from the code that opens it: the view's address, the
 * offer, the analytics context and the place on the screen where the purchase starts, with an
 * optional callback for the result.
 */
#pragma once

#include "shop/offers/MarketPurchaseData.h"
#include "ui/views/AAssetConfig.h"

namespace vantor {

// The popup in which an offer is bought. Each offer has its own.
class MarketOfferPopupConfig : public AAssetConfig {
 public:
  MarketOfferPopupConfig(std::string prefabAddress, engine::Ptr<MarketOfferData> offer,
                         vantor::AnalyticsContext context, engine::Vector3 sourcePosition)
      : OfferData(std::move(offer)),
        AnalyticsContext(std::move(context)),
        SourcePosition(sourcePosition),
        _prefabAddress(std::move(prefabAddress)) {}

  std::string PrefabAddress() const override { return _prefabAddress; }
  bool IsReusable() const override { return false; }
  // Two configs for the same offer have the same id, even with different views. The offer must not
  // be null.
  std::string ConfigId() const override { return OfferData->Id(); }

  const engine::Ptr<MarketOfferData> OfferData;
  const vantor::AnalyticsContext AnalyticsContext;
  const engine::Vector3 SourcePosition;
  std::function<void(PurchaseStatus)> OnPurchaseCompleted;  // may be none

 private:
  std::string _prefabAddress;
};

}  // namespace vantor
