/*
 * Ties the settings to their names in the asset, loads the asset and turns it into the
 * configuration that the SDK takes.
 */
#include "analytics/partners/AdjustAnalyticsConfig.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void AdjustAnalyticsConfig::Describe(engine::TypeBuilder& type) {
  using T = AdjustAnalyticsConfig;
  type.Class<T>("Zelkor.Analytics.AdjustAnalyticsConfig")
      .Base<DataAsset>()
      .Field("ForProduction", &T::ForProduction)
      .Field("logLevel", &T::logLevel)
      .Field("AdjustAppTokenIOS", &T::AdjustAppTokenIOS)
      .Field("AdjustIAPEventTokenIOS", &T::AdjustIAPEventTokenIOS)
      .Field("AdjustAppTokenAndroid", &T::AdjustAppTokenAndroid)
      .Field("AdjustIAPEventTokenAndroid", &T::AdjustIAPEventTokenAndroid)
      .Field("FacebookAppId", &T::FacebookAppId);
}

engine::Ptr<AdjustAnalyticsConfig> AdjustAnalyticsConfig::Instance() {
  // The result can be null, and AdjustProvider checks for that.
  return ConfigGetter::GetConfigOrCreateInEditor<AdjustAnalyticsConfig>("ZelkorServices/Analytics", "Adjust");
}

AdjustSdkConfig AdjustAnalyticsConfig::ToAdjustConfig() const {
  // The suppressed log is allowed only when logLevel is Suppress; the default, Verbose, gives
  // false. AdjustProvider adds the deeplink and background options afterwards.
  return {.appToken = AppToken(),
          .isProduction = ForProduction,
          .allowsSuppressedLog = logLevel == AdjustLogLevel::Suppress,
          .logLevel = logLevel,
          .facebookAppId = FacebookAppId};
}

}  // namespace vantor
