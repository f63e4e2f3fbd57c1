/*
 * Keeps running sums of ad and purchase revenue and turns them into a value from 0 to 63 with a
 * coarse level, which goes to the AttributionManager. Create picks the way of counting, and the
 * controller then listens to the analytics service. Each revenue event updates one sum, stores it
 * and calls ProcessConversionValue, which recounts from both sums. Dispose ends the listening.
 */
#include "analytics/partners/ConversionValueControllers.h"

#include <algorithm>

#include "analytics/partners/AttributionManager.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::New;
using engine::Ptr;
using enum CoarseConversionValue;

namespace {

// What can't be made counts as ads and purchases, by the same configuration.
Ptr<AbstractConversionValueController> Make(AttributionManager& manager, const ConversionValueConfig& config) {
  const std::string& method = config.method_chosen;
  // Without a chosen method the built-in limits apply, even if the document brings its own
  // ad_iap_bins_parameters.
  if (method.empty()) return New<AdIapBinsController>(manager, AdIapBinsConfig());
  try {
    if (method == ConversionValueConfig::kLtvBins) return New<LtvBinsController>(manager, config.ltv_bins_parameters);
    if (method != ConversionValueConfig::kAdIapBins) return nullptr;
  } catch (const engine::Error& error) {
    // Limits that LtvBinsController refuses are logged, and counting goes on by ads and purchases
    // below. A throw from that last line is not caught here and reaches the caller of Create.
    ZelLog::Error(AttributionManager::kEmitter, error.what());
  }
  return New<AdIapBinsController>(manager, config.ad_iap_bins_parameters);
}

}  // namespace

Ptr<AbstractConversionValueController> AbstractConversionValueController::Create(AttributionManager& manager,
                                                                                 const ConversionValueConfig& config) {
  const auto controller = Make(manager, config);
  // Listening starts after construction has succeeded, so a refused configuration leaves no
  // handlers behind.
  if (controller) controller->Listen();
  return controller;
}

AbstractConversionValueController::AbstractConversionValueController(AttributionManager& manager)
    : _manager(&manager), _analytics(GetService<AnalyticsService>()), _dataCache(GetService<DataCacheLocal>()) {
  // Picks up the stored sums, so the count goes on from the last session.
  _adLtv = _dataCache->GetFloat(AD_LTV_KEY);
  _iapLtv = _dataCache->GetFloat(IAP_LTV_KEY);
}

void AbstractConversionValueController::Listen() {
  _analytics->OnAdRevenue.Add(this, &AbstractConversionValueController::OnAdRevenue);
  _analytics->OnIapRevenue.Add(this, &AbstractConversionValueController::OnIapRevenue);
}

void AbstractConversionValueController::Dispose() {
  _analytics->OnAdRevenue.Remove(this, &AbstractConversionValueController::OnAdRevenue);
  _analytics->OnIapRevenue.Remove(this, &AbstractConversionValueController::OnIapRevenue);
}

void AbstractConversionValueController::OnAdRevenue(const Ptr<AdRevenueEvent>& event) {
  // An ad event brings its own amount, which is added; a purchase event brings the total so far,
  // which replaces the old one.
  _adLtv += static_cast<float>(event->revenue);
  _dataCache->SetFloat(AD_LTV_KEY, _adLtv);
  ProcessConversionValue();
}

// The store keeps the rest.
void AbstractConversionValueController::OnIapRevenue(const Ptr<IapRevenueEvent>& event) {
  _iapLtv = event->iapLtv * 0.7f;
  _dataCache->SetFloat(IAP_LTV_KEY, _iapLtv);
  ProcessConversionValue();
}

void AbstractConversionValueController::SetNewConversionValue(int value, CoarseConversionValue coarse) const {
  _manager->SetConversionValue(value, coarse).Forget();
}

int AbstractConversionValueController::BinIndex(const std::vector<double>& bins, float value) {
  // Finds the first limit strictly above the value, so a limit that is just met counts as reached.
  // The limits must ascend. With {0, 3, 20}, 3 gives 2 and 25 gives 3, the size of the list.
  const auto isAbove = [&](double limit) { return limit > static_cast<double>(value); };
  return static_cast<int>(std::ranges::find_if(bins, isAbove) - bins.begin());
}

AdIapBinsController::AdIapBinsController(AttributionManager& manager, AdIapBinsConfig config)
    : AbstractConversionValueController(manager), _config(std::move(config)) {
  // The sizes keep the value within six bits: 3 purchase limits give at most 48, and 14 ad limits
  // at most 14 + 1 = 15. One more ad limit would spill into the purchase bits.
  if (_config.iap_bins.size() != 3) throw engine::ArgumentError("iap_bins' length should be 3");
  if (_config.ad_bins.size() != 14) throw engine::ArgumentError("ad_bins' length should be 14");
}

void AdIapBinsController::ProcessConversionValue() {
  const bool hasPaid = _iapLtv > 0, hasSeenAds = _adLtv > 0;
  // Purchases fill the upper two bits and ads the lower four: 1.4 from purchases and 0.5 from ads
  // give 16 | 13 = 29 with the default limits.
  int value = hasPaid ? 16 * BinIndex(_config.iap_bins, _iapLtv) : 0;
  if (hasSeenAds) value |= BinIndex(_config.ad_bins, _adLtv) + 1;
  SetNewConversionValue(value, hasPaid ? High : hasSeenAds ? Medium : Low);
}

LtvBinsController::LtvBinsController(AttributionManager& manager, LtvBinsConfig config)
    : AbstractConversionValueController(manager), _config(std::move(config)) {
  // With 61 limits the highest value is 61 + 2 = 63.
  if (_config.bins.size() != 61) throw engine::ArgumentError("bins' length should be 61");
}

void LtvBinsController::ProcessConversionValue() {
  const float total = _iapLtv + _adLtv;
  // 1 is what InitConversionValue tells, so counted sums begin at 2.
  if (total <= 0) return SetNewConversionValue(2, Low);
  SetNewConversionValue(BinIndex(_config.bins, total) + 2, static_cast<double>(total) > 1.1 ? High : Medium);
}

}  // namespace vantor
