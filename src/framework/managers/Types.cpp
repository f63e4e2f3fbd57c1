/*
 * Adds ManagersLocatorService to the current type registry.
 */
#include "framework/managers/Managers.h"

namespace vantor {

void RegisterFrameworkManagersTypes() { engine::TypeRegistry::Current().Add<ManagersLocatorService>(); }

}  // namespace vantor
