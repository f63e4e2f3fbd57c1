/*
 * Adds StagesService to the engine's current type registry when called.
 */
#include "engine/types/Type.h"
#include "progress/chapters/StagesService.h"

namespace vantor {

void RegisterProgressChaptersTypes() { engine::TypeRegistry::Current().Add<StagesService>(); }

}  // namespace vantor
