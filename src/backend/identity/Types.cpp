/*
 * Adds these types to the engine's registry. ZelLogin's constructor looks its providers up there
 * by name, so this has to run before one is made.
 */
#include "backend/identity/ApplicationIdService.h"
#include "backend/identity/DeviceIdService.h"
#include "backend/identity/GameCenterLoginProvider.h"
#include "backend/identity/SharedDataService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/identity/ZelLoginSettings.h"
#include "backend/identity/ZelkorerCheckerService.h"

namespace vantor {

void RegisterBackendIdentityTypes() {
  engine::TypeRegistry::Current()
      .Add<ApplicationIdService, DeviceIdService, GameCenterLoginProvider, SharedDataService, ZelLogin,
           ZelLoginCommands, ZelLoginSettings, ZelkorerCheckerService, IsZelkorerToggle, ZelkorerConsoleCommands>();
}

}  // namespace vantor
