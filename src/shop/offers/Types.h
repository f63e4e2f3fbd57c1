#pragma once

namespace vantor {

void RegisterShopOffersTypes();

}  // namespace vantor
