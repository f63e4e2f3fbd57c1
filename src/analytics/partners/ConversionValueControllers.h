#pragma once

#include "analytics/partners/ConversionValueConfig.h"
#include "analytics/partners/INativeAttribution.h"

namespace vantor {

class AdRevenueEvent;
class AttributionManager;
class DataCacheLocal;
class IapRevenueEvent;

// Turns what a player has brought, by ads and purchases, into the value that the system is told. The sums are stored.
class AbstractConversionValueController : public engine::Shared {
 public:
  static constexpr const char *AD_LTV_KEY = "CV_ltvAd", *IAP_LTV_KEY = "CV_ltvIAP";
  // Throws ArgumentError when the configuration has other limits than this way of counting needs; an unknown way has no
  // controller.
  static engine::Ptr<AbstractConversionValueController> Create(AttributionManager& manager,
                                                               const ConversionValueConfig& config);

  virtual std::string Version() const = 0;
  virtual std::string Formula() const = 0;
  virtual void InitConversionValue() = 0;  // that of a player who has brought nothing
  virtual void ProcessConversionValue() = 0;
  void Dispose();
  // In place of what is counted, without storing it.
  void SetLtv(float adLtv, float iapLtv) { _adLtv = adLtv, _iapLtv = iapLtv; }

 protected:
  explicit AbstractConversionValueController(AttributionManager& manager);
  void SetNewConversionValue(int value, CoarseConversionValue coarse) const;
  // How many limits the value has reached.
  static int BinIndex(const std::vector<double>& bins, float value);

  float _adLtv = 0, _iapLtv = 0;

 private:
  void Listen();
  void OnAdRevenue(const engine::Ptr<AdRevenueEvent>& event);
  void OnIapRevenue(const engine::Ptr<IapRevenueEvent>& event);

  engine::Ref<AttributionManager> _manager;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCache;
};

// Two bits for purchases, four for ads.
class AdIapBinsController : public AbstractConversionValueController {
 public:
  AdIapBinsController(AttributionManager& manager, AdIapBinsConfig config);
  std::string Version() const override { return std::to_string(_config.version); }
  std::string Formula() const override { return ConversionValueConfig::kAdIapBins; }
  void InitConversionValue() override { SetNewConversionValue(0, CoarseConversionValue::Low); }
  void ProcessConversionValue() override;

 private:
  const AdIapBinsConfig _config;
};

// Steps of the whole sum.
class LtvBinsController : public AbstractConversionValueController {
 public:
  LtvBinsController(AttributionManager& manager, LtvBinsConfig config);
  std::string Version() const override { return std::to_string(_config.version); }
  std::string Formula() const override { return ConversionValueConfig::kLtvBins; }
  void InitConversionValue() override { SetNewConversionValue(1, CoarseConversionValue::Low); }
  void ProcessConversionValue() override;

 private:
  const LtvBinsConfig _config;
};

}  // namespace vantor
