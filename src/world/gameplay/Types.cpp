/*
 * Enters the two services of a run into the engine's current type registry.
 */
#include "engine/types/Type.h"
#include "world/gameplay/GameplayService.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {

void RegisterWorldGameplayTypes() { engine::TypeRegistry::Current().Add<PlayerStateService, GameplayService>(); }

}  // namespace vantor
