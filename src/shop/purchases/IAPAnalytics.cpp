/*
 * Turns the present status of a purchase into one analytics event. Most steps go out as a plain
 * named event that carries the tracking data of the purchase; a completed one goes out as a
 * revenue event with price, ids and lifetime spending. The purchase is only read here, so callers
 * set its status before they send it.
 */
#include "shop/purchases/IAPAnalytics.h"

#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

// Null stands for a status without a plain event: None is not reported, and SendPurchaseAnalytics
// reports Completed by another way.
const char* EventName(IAPStatus status) {
  switch (status) {
    case IAPStatus::Created:
      return "impression_purchase";
    case IAPStatus::Triggered:
      return "triggered_purchase";
    case IAPStatus::Started:
      return "start_purchase";
    case IAPStatus::Failure:
      return "failed_purchase";
    case IAPStatus::SuccessPayment:
      return "paid_purchase";
    case IAPStatus::Collected:
      return "collected_purchase";
    case IAPStatus::None:
    case IAPStatus::Completed:
      break;
  }
  return nullptr;
}

}  // namespace

void IAPAnalytics::SendPurchaseAnalytics(const IAPPurchaseData& purchase) const {
  AnalyticsContext parameters;
  purchase.AppendTrackingData(parameters, *_config);
  if (const char* name = EventName(purchase.status)) return _analyticsService->SendEvent(name, parameters);
  if (purchase.status != IAPStatus::Completed) return;
  // A purchase can be completed without a response, and then its ids go out as a default response
  // has them.
  const IAPPurchaseResponse response = purchase.response.value_or(IAPPurchaseResponse());
  // CompletePurchase records the money before it reports, so iapLtv already includes this
  // purchase.
  _analyticsService->SendIapEvent({.transactionId = response.transactionId,
                                   .orderId = response.orderId,
                                   .funnelId = purchase.context.FunnelId(),
                                   .productId = purchase.productId,
                                   .source = purchase.context.Source(),
                                   .unitPrice = purchase.localizedPrice,
                                   .quantity = 1,
                                   .currency = purchase.currencyCode,
                                   .s2sAdjustRevenue = purchase.s2sAdjustRevenue,
                                   .revenueMultiplierAdjustFirebase = purchase.revenueMultiplierAdjustFirebase,
                                   .revenue = purchase.amountInUsd,
                                   .iapLtv = _persistantData->GetIapLtv()},
                                  parameters);
}

}  // namespace vantor
