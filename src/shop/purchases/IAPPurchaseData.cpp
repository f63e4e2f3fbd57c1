/*
 * Describes purchases and store answers to the engine's type system, and flattens them into
 * analytics parameters. A purchase writes its own values first; then its context and, once there
 * is one, its response add theirs to the same parameters. Type and bundle are looked up in the
 * config by product id at each call, so they follow the settings and not the record.
 */
#include "shop/purchases/IAPPurchaseData.h"

#include <cmath>

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "shop/purchases/IAPConfig.h"

namespace vantor {

namespace {

const char* FlagText(bool flag) { return flag ? "true" : "false"; }

// Empty texts aren't sent.
std::optional<std::string> Filled(const std::string& text) { return text.empty() ? std::nullopt : std::optional(text); }

}  // namespace

void IAPPurchaseResponse::Describe(engine::TypeBuilder& type) {
  type.Class<IAPPurchaseResponse>("Zelkor.IAP.IAPPurchaseResponse")
      .Field("receipt", &IAPPurchaseResponse::receipt)
      .Field("orderId", &IAPPurchaseResponse::orderId)
      .Field("transactionId", &IAPPurchaseResponse::transactionId)
      .Field("isRestoredPurchase", &IAPPurchaseResponse::isRestoredPurchase)
      .Field("isRecoveredPurchase", &IAPPurchaseResponse::isRecoveredPurchase)
      .Field("details", &IAPPurchaseResponse::details)
      .Field("errorCode", &IAPPurchaseResponse::errorCode);
}

void IAPPurchaseResponse::AppendTrackingData(AnalyticsContext& parameters) const {
  parameters.AddParameter("recovery", FlagText(isRecoveredPurchase));
  parameters.AddParameter("restore", FlagText(isRestoredPurchase));
  parameters.AddParameter("order_id", Filled(orderId));
  parameters.AddParameter("iap_transaction_id", Filled(transactionId));
  parameters.AddParameter("details", Filled(details));
  // A code alone doesn't mean failure: a completed purchase can still carry
  // ALREADY_BOUGHT_NATIVELY, and then it is sent as well.
  if (errorCode != IAPErrorCodes::NO_ERROR) parameters.AddParameter("error_code", errorCode);
}

void IAPPurchaseData::Describe(engine::TypeBuilder& type) {
  type.Class<IAPPurchaseData>("Zelkor.IAP.IAPPurchaseData")
      .Field("productId", &IAPPurchaseData::productId)
      .Field("currencyCode", &IAPPurchaseData::currencyCode)
      .Field("localizedPrice", &IAPPurchaseData::localizedPrice)
      .Field("amountInUsd", &IAPPurchaseData::amountInUsd)
      .Field("s2sAdjustRevenue", &IAPPurchaseData::s2sAdjustRevenue)
      .Field("iapAttemptId", &IAPPurchaseData::iapAttemptId)
      .Field("revenueMultiplierAdjustFirebase", &IAPPurchaseData::revenueMultiplierAdjustFirebase)
      .Field("status", &IAPPurchaseData::status)
      .Field("context", &IAPPurchaseData::context)
      .Field("response", &IAPPurchaseData::response);
}

std::string IAPPurchaseData::ToString() const { return engine::ToJson(*this); }

// An id that the config doesn't know gives empty texts for type and bundle, while an empty attempt
// id is passed on as no value.
void IAPPurchaseData::AppendTrackingData(AnalyticsContext& parameters, const IAPConfig& config) const {
  const IAPProduct* product = config.GetProductById(productId);
  parameters.AddParameter("product_id", productId);
  parameters.AddParameter("product_type", product != nullptr ? engine::EnumText(product->Type()) : "");
  parameters.AddParameter("iap_bundle_id", product != nullptr ? product->BundleId() : "");
  parameters.AddParameter("quantity", "1");
  parameters.AddParameter("iap_attempt_id", Filled(iapAttemptId));
  parameters.AddParameter("s2s_adjust_revenue", FlagText(s2sAdjustRevenue));
  parameters.AddParameter("sent_to_server", "true");
  if (!currencyCode.empty()) {
    // In a double 0.29 * 100 is 28.999999999999996: cutting it off would report 28, rounding gives
    // 29.
    const int price = RoundToInt(localizedPrice * 100);
    // The product is still a float here, so what follows the fifth decimal is cut off below: 0.7f
    // times 499 is about 349.299988 and goes out as 349.29998.
    const double net = revenueMultiplierAdjustFirebase * static_cast<float>(price);
    const double shortNet = std::trunc(net * 100000) / 100000;
    parameters.AddParameter("currency_code", currencyCode);
    // The quantity above is fixed at 1, so unit price, revenue and total are the same number.
    for (const char* key : {"unit_price", "iap_revenue", "iap_total"}) parameters.AddParameter(key, price);
    for (const char* key : {"unit_price_net", "iap_revenue_net", "iap_total_net"}) {
      parameters.AddParameter(key, shortNet);
    }
  }
  // Keeps out 0 and also the -1 of a currency without a rate, which would count as -100 cents.
  if (amountInUsd > 0) parameters.AddParameter("usd_total", amountInUsd * 100);
  context.AppendTrackingData(parameters);
  if (response) response->AppendTrackingData(parameters);
}

// Success() only looks at the error, so these texts must not be empty.
const RestoreResponse RestoreResponse::NotInitialized{"Restoring failed. The IAP Controller is not initialized yet",
                                                      {}};
const RestoreResponse RestoreResponse::NoConnection{"Restoring failed. Client is offline.", {}};
const RestoreResponse RestoreResponse::NotSupported{
    "Restoring failed. Manual restore is not supported on this platform", {}};

}  // namespace vantor
