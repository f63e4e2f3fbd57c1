/*
 * Adds the chase, its chasers and its shots to the current type registry.
 */
#include "app/showcase/Chase.h"

namespace vantor {

void RegisterAppShowcaseTypes() { engine::TypeRegistry::Current().Add<Chase, Chaser, Shot>(); }

}  // namespace vantor
