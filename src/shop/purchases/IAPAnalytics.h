#pragma once

#include "shop/purchases/IAPConfig.h"
#include "shop/purchases/IAPPersistantData.h"

namespace vantor {

class AnalyticsService;

// Tells analytics of every step of every purchase.
class IAPAnalytics : public engine::Shared {
 public:
  IAPAnalytics(engine::Ptr<IAPConfig> config, engine::Ptr<IAPPersistantData> persistantData,
               engine::Ref<AnalyticsService> analyticsService)
      : _config(std::move(config)),
        _persistantData(std::move(persistantData)),
        _analyticsService(std::move(analyticsService)) {}
  // Its present step; a completed one is what brought money.
  void SendPurchaseAnalytics(const IAPPurchaseData& purchase) const;

 private:
  const engine::Ptr<IAPConfig> _config;
  const engine::Ptr<IAPPersistantData> _persistantData;
  const engine::Ref<AnalyticsService> _analyticsService;
};

}  // namespace vantor
