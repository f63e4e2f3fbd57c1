#pragma once

namespace vantor {

void RegisterShopPromptsTypes();

}  // namespace vantor
