/*
 * Holds the tokens, the log level and the production switch for Adjust, and hands them out as one
 * SDK configuration.
 */
#pragma once

#include "analytics/partners/AdjustSdk.h"
#include "engine/content/DataAsset.h"

namespace vantor {

// The settings asset "ZelkorServices/Analytics/Adjust": the game's account at the partner for attribution.
class AdjustAnalyticsConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<AdjustAnalyticsConfig> Instance();

  // A reference into the asset, valid as long as the asset lives. Empty means not set:
  // AdjustProvider then fails its start.
  const std::string& AppToken() const { return AdjustAppTokenAndroid; }
  const std::string& IAPEventToken() const { return AdjustIAPEventTokenAndroid; }
  AdjustSdkConfig ToAdjustConfig() const;

  // Production has to be switched on in the asset.
  bool ForProduction = false;
  AdjustLogLevel logLevel = AdjustLogLevel::Verbose;
  std::string AdjustAppTokenIOS, AdjustIAPEventTokenIOS, AdjustAppTokenAndroid, AdjustIAPEventTokenAndroid;
  std::string FacebookAppId;
};

}  // namespace vantor
