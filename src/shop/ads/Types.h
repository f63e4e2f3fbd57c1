#pragma once

namespace vantor {

void RegisterShopAdsTypes();

}  // namespace vantor
