/*
 * Adds Arena to whichever type registry is current at the call.
 */
#include "app/arena/Arena.h"

namespace vantor {

void RegisterAppArenaTypes() { engine::TypeRegistry::Current().Add<Arena>(); }

}  // namespace vantor
