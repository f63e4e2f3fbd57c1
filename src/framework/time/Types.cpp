/*
 * Adds the game timer service to the current type registry.
 */
#include "engine/types/Type.h"
#include "framework/time/GameTimerService.h"

namespace vantor {

void RegisterFrameworkTimeTypes() { engine::TypeRegistry::Current().Add<GameTimerService>(); }

}  // namespace vantor
