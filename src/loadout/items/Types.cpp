#include "loadout/items/Types.h"

#include "loadout/items/LoadoutService.h"

namespace vantor {

void RegisterLoadoutItemsTypes() { engine::TypeRegistry::Current().Add<LoadoutProgression, LoadoutService>(); }

}  // namespace vantor
