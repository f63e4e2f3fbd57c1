/*
 * Builds the answers that loads and displays end with, and turns them into text, stored fields and
 * analytics parameters. Success and Failure make answers for cases decided without an ad, and the
 * two constants serve where no details are needed. Describe and AppendTrackingData each list the
 * fields by hand, so a new field has to be added to both.
 */
#include "shop/ads/AdResponse.h"

#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {

// Means "go on" when LoadBeforeDisplayIfNeeded returns it: its status isn't FAILED, so DisplayAd
// continues. It already carries the reward flag although nothing has succeeded yet, so check the
// status as well.
const AdResponse AdResponse::PendingResponse{.shouldGiveReward = true};
const AdResponse AdResponse::DefaultSuccessResponse{.status = AD_STATUS::SUCCEEDED, .shouldGiveReward = true};

void AdResponse::Describe(engine::TypeBuilder& type) {
  type.Class<AdResponse>("Zelkor.Ads.AdResponse")
      .Field("status", &AdResponse::status)
      .Field("shouldGiveReward", &AdResponse::shouldGiveReward)
      .Field("adUnitIdentifier", &AdResponse::adUnitIdentifier)
      .Field("adFormat", &AdResponse::adFormat)
      .Field("mediationName", &AdResponse::mediationName)
      .Field("networkName", &AdResponse::networkName)
      .Field("networkPlacement", &AdResponse::networkPlacement)
      .Field("placement", &AdResponse::placement)
      .Field("creativeIdentifier", &AdResponse::creativeIdentifier)
      .Field("revenue", &AdResponse::revenue)
      .Field("currency", &AdResponse::currency)
      .Field("errorMessage", &AdResponse::errorMessage)
      .Field("errorCodeName", &AdResponse::errorCodeName)
      .Field("errorCode", &AdResponse::errorCode);
}

// Fields that aren't named keep their defaults. Revenue stays 0, so a skip never reports any.
AdResponse AdResponse::Success(int errorCode, std::string errorCodeName, std::string errorMessage) {
  return {.status = AD_STATUS::SUCCEEDED,
          .shouldGiveReward = true,
          .errorMessage = std::move(errorMessage),
          .errorCodeName = std::move(errorCodeName),
          .errorCode = errorCode};
}

// The reward flag stays false by default. The code decides what may follow: with 500 CanRetry is
// true, with 400 it is false.
AdResponse AdResponse::Failure(int errorCode, std::string errorCodeName, std::string errorMessage) {
  return {.status = AD_STATUS::FAILED,
          .errorMessage = std::move(errorMessage),
          .errorCodeName = std::move(errorCodeName),
          .errorCode = errorCode};
}

// Leaves out the reward flag, the mediation name, the currency and the numeric error code. The
// numbers in braces follow the order of the arguments, so a new one belongs at the end.
std::string AdResponse::ToString() const {
  return engine::Format(
      "Status: {0} | AdUnitId: {1} | AdFormat: {2} | Network: {3} | NetworkPlacement: {4} | Placement: {5} | "
      "CreativeIdentifier: {6} | Revenue: {7} | Error: {8} ({9})",
      engine::EnumText(status), adUnitIdentifier, adFormat, networkName, networkPlacement, placement,
      creativeIdentifier, revenue, errorMessage, errorCodeName);
}

void AdResponse::AppendTrackingData(AnalyticsContext& parameters) const {
  parameters.Add({{"status", status},
                  {"ad_unit_identifier", adUnitIdentifier},
                  {"ad_format", adFormat},
                  {"mediation_name", mediationName},
                  {"network_name", networkName},
                  {"network_placement", networkPlacement},
                  {"placement", placement},
                  {"creative_identifier", creativeIdentifier},
                  {"error_message", errorMessage},
                  {"error_code_name", errorCodeName},
                  {"error_code", errorCode}});
  // Amount and currency go together or not at all: 0.02 with an empty currency adds neither, and
  // so does a revenue of 0.
  if (revenue > 0 && !currency.empty()) parameters.Add({{"usd_revenue", revenue}, {"currency", currency}});
  parameters.Add(details);
}

}  // namespace vantor
