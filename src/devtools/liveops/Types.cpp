/*
 * Adds the components of these tools to the current type registry in a single call; a new
 * component has to be listed here too.
 */
#include "devtools/liveops/LiveAbTestCommands.h"
#include "devtools/liveops/RemoteSettingsCommands.h"
#include "devtools/liveops/RemoteSettingsSelector.h"
#include "devtools/liveops/RequirementsCommand.h"

namespace vantor {

void RegisterDevtoolsLiveopsTypes() {
  engine::TypeRegistry::Current()
      .Add<RemoteSettingsCommands, RemoteSettingsSelector, RequirementsCommand, LiveAbTestCommands, LiveAbTestSelector,
           LiveAbTestSelectorItem>();
}

}  // namespace vantor
