/*
 * Registers the configuration structs with the engine's type system, so that the
 * "conversion_value" section can be read into them by field name. The quoted names are the keys of
 * the document: renaming one here breaks settings already in use, while the C++ member can be
 * renamed freely.
 */
#include "analytics/partners/ConversionValueConfig.h"

#include "engine/types/Describe.h"

namespace vantor {

void AdIapBinsConfig::Describe(engine::TypeBuilder& type) {
  type.Class<AdIapBinsConfig>("Zelkor.Attribution.AdIapBinsConfig")
      .Field("version", &AdIapBinsConfig::version)
      .Field("ad_bins", &AdIapBinsConfig::ad_bins)
      .Field("iap_bins", &AdIapBinsConfig::iap_bins);
}

void LtvBinsConfig::Describe(engine::TypeBuilder& type) {
  type.Class<LtvBinsConfig>("Zelkor.Attribution.LtvBinsConfig")
      .Field("version", &LtvBinsConfig::version)
      .Field("bins", &LtvBinsConfig::bins);
}

void ConversionValueConfig::Describe(engine::TypeBuilder& type) {
  type.Class<ConversionValueConfig>("Zelkor.Attribution.ConversionValueConfig")
      .Field("method_chosen", &ConversionValueConfig::method_chosen)
      .Field("ad_iap_bins_parameters", &ConversionValueConfig::ad_iap_bins_parameters)
      .Field("ltv_bins_parameters", &ConversionValueConfig::ltv_bins_parameters);
}

}  // namespace vantor
