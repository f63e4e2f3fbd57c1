/*
 * Adds the described classes of the scenes folder to the current TypeRegistry in one call.
 */
#include "framework/scenes/ScenesCommands.h"
#include "framework/scenes/ScenesService.h"
#include "framework/scenes/TimeService.h"

namespace vantor {

void RegisterFrameworkScenesTypes() {
  engine::TypeRegistry::Current().Add<ScenesService, ScenesServiceSettings, ScenesCommands, TimeService>();
}

}  // namespace vantor
