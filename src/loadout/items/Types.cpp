/*
 * Enters the loadout progression and service in the type registry.
 */
#include "loadout/items/LoadoutService.h"

namespace vantor {

void RegisterLoadoutItemsTypes() { engine::TypeRegistry::Current().Add<LoadoutProgression, LoadoutService>(); }

}  // namespace vantor
