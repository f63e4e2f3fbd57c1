/*
 * Adds FightCommands to the type registry that is current at the call.
 */
#include "devtools/commands/FightCommands.h"

namespace vantor {

void RegisterDevtoolsCommandsTypes() { engine::TypeRegistry::Current().Add<FightCommands>(); }

}  // namespace vantor
