#include "shop/ads/IAdContext.h"

#include "core/services/ServicesManager.h"

namespace vantor {

void IAdContext::AddTo(AnalyticsContext& parameters) {
  const ServiceWrapper* service = ServicesManager::Instance().FindImplementer<IAdContext>();
  if (service != nullptr) dynamic_cast<const IAdContext*>(service->Instance().Get())->AddContextForAd(parameters);
}

}  // namespace vantor
