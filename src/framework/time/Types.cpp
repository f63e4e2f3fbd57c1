#include "framework/time/Types.h"

#include "engine/types/Type.h"
#include "framework/time/GameTimerService.h"

void Zelkor::RegisterTimeTypes() { engine::TypeRegistry::Current().Add<GameTimerService>(); }
