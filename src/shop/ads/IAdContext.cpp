/*
 * Passes the analytics parameters to the implementer of IAdContext, if one is found.
 */
#include "shop/ads/IAdContext.h"

#include "core/services/Implementers.h"

namespace vantor {

void IAdContext::AddTo(AnalyticsContext& parameters) {
  if (const auto* context = FindImplementer<IAdContext>()) context->AddContextForAd(parameters);
}

}  // namespace vantor
