/*
 * Keeps the constructor and destructor where AdDisplayData and IAPPurchaseData are complete types:
 * the header only declares them, and the record's pointers have to release them.
 */
#include "shop/offers/MarketPurchaseData.h"

#include "shop/ads/AdActionData.h"
#include "shop/purchases/IAPPurchaseData.h"

namespace vantor {

MarketPurchaseData::MarketPurchaseData(engine::Ptr<MarketOfferData> offer, engine::Ptr<MarketOfferPriceDto> price,
                                       TransactionContext context)
    : OfferData(std::move(offer)), PriceDto(std::move(price)), Context(std::move(context)) {}
MarketPurchaseData::~MarketPurchaseData() = default;

}  // namespace vantor
