#pragma once

#include "inventory/resources/TransactionContext.h"
#include "shop/offers/MarketOfferData.h"

namespace vantor {

class AdDisplayData;
class IAPPurchaseData;

ENGINE_ENUM(PurchaseStatus, SUCCESS, PENDING, NOT_ENOUGH_CURRENCY, GENERIC_FAILURE);

// One attempt to buy an offer at one price, from the moment when players see it. MarketService makes them.
class MarketPurchaseData : public engine::Shared {
 public:
  MarketPurchaseData(engine::Ptr<MarketOfferData> offer, engine::Ptr<MarketOfferPriceDto> price,
                     TransactionContext context);
  ~MarketPurchaseData() override;

  const engine::Ptr<MarketOfferData> OfferData;
  const engine::Ptr<MarketOfferPriceDto> PriceDto;
  TransactionContext Context;
  engine::Ptr<IAPPurchaseData> IapPurchaseData;  // of prices in money
  engine::Ptr<AdDisplayData> AdData;             // of those that an ad pays
};

// What a list of price buttons tells each of them.
struct MarketOfferPurchaseViewPayload {
  engine::Ptr<MarketOfferData> Offer;
  vantor::AnalyticsContext AnalyticsContext;              // goes into the offer's events
  std::function<engine::Vector3()> SourcePositionGetter;  // where on the screen the purchase starts
  bool IsInPopup = false;                                 // the one in which the offer is bought
  bool IsPreloading = false;                              // built before players see it
  std::function<void()> OnPurchaseStarted;
  std::function<void(PurchaseStatus)> OnPurchaseCompleted;
};

}  // namespace vantor
