#pragma once

namespace vantor {

void RegisterShopViewsTypes();

}  // namespace vantor
