/*
 * Adds the console's components and the settings for sharing logs to the engine's current type
 * registry, in a single call.
 */
#include "devtools/console/ChatClient.h"
#include "devtools/console/CommandLine.h"
#include "devtools/console/DropdownHandler.h"
#include "devtools/console/LogSharing.h"
#include "devtools/console/LogSystem.h"
#include "devtools/console/LogTemplate.h"

namespace vantor {

void RegisterDevtoolsConsoleTypes() {
  engine::TypeRegistry::Current()
      .Add<CommandLine, LogSystem, LogTemplate, LogSharing, LogSharingSettings, DropdownHandler>();
}

}  // namespace vantor
