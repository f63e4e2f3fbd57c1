/*
 * Enters both prompt controllers of the shop in the type registry.
 */
#include "engine/types/Type.h"
#include "shop/prompts/ShopPrompts.h"

namespace vantor {

void RegisterShopPromptsTypes() {
  engine::TypeRegistry::Current().Add<MarketIncentivePromptController, MarketRecoveryPromptController>();
}

}  // namespace vantor
