#pragma once

#include <string>

#include "framework/analytics/AnalyticsContext.h"
#include "ui/buttons/RewardedAds.h"

namespace vantor {

// What a provider answers to a load or a display, or the ads service in its place. Codes from 300 are successes with a
// note, those from 400 can't succeed as things are, and what failed with one from 500 may pass.
struct AdResponse {
  static void Describe(engine::TypeBuilder& type);
  static const AdResponse PendingResponse, DefaultSuccessResponse;

  // Without an ad behind it: what succeeds gives the reward.
  static AdResponse Success(int errorCode, std::string errorCodeName, std::string errorMessage);
  static AdResponse Failure(int errorCode, std::string errorCodeName, std::string errorMessage);

  bool CanRetry() const { return errorCode >= 500 && errorCode <= 599; }
  std::string ToString() const;
  void AppendTrackingData(AnalyticsContext& parameters) const;

  AD_STATUS status = AD_STATUS::PENDING;
  bool shouldGiveReward = false;
  std::string adUnitIdentifier, adFormat, mediationName, networkName, networkPlacement, placement, creativeIdentifier;
  double revenue = 0;
  std::string currency;
  std::string errorMessage, errorCodeName;
  int errorCode = 0;

  AnalyticsContext details;  // what else its provider tells analytics; it isn't stored
};

}  // namespace vantor
