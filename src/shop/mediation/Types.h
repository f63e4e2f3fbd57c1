#pragma once

namespace vantor {

void RegisterShopMediationTypes();

}  // namespace vantor
