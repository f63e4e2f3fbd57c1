#pragma once

#include <string>
#include <vector>

namespace engine {
class TypeBuilder;
}

namespace vantor {

// The limits between the steps of what a player has brought, in US dollars. Each way of counting has its own numbers of
// them.
struct AdIapBinsConfig {
  static void Describe(engine::TypeBuilder& type);

  int version = -1;
  std::vector<double> ad_bins = {0, 0.015, 0.02, 0.03, 0.05, 0.08, 0.11, 0.17, 0.22, 0.29, 0.38, 0.49, 0.63, 0.82};
  std::vector<double> iap_bins = {0, 3, 20};
};
struct LtvBinsConfig {
  static void Describe(engine::TypeBuilder& type);

  int version = 0;
  std::vector<double> bins;
};

// The section "conversion_value" of the settings document.
struct ConversionValueConfig {
  static constexpr const char *kAdIapBins = "ad_iap_bins", *kLtvBins = "ltv_bins";
  static void Describe(engine::TypeBuilder& type);

  std::string method_chosen;
  AdIapBinsConfig ad_iap_bins_parameters;
  LtvBinsConfig ltv_bins_parameters;
};

}  // namespace vantor
