/*
 * Adds the provider with its config and command to the current type registry.
 */
#include "shop/mediation/ApplovinProvider.h"

namespace vantor {

void RegisterShopMediationTypes() {
  engine::TypeRegistry::Current().Add<ApplovinProvider, ApplovinMAXConfig, ApplovinCommand>();
}

}  // namespace vantor
