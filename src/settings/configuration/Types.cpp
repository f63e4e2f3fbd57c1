/*
 * Makes the configuration and its service known to the type registry, and adds CheckConfiguration
 * to the engine's content checks.
 */
#include "settings/configuration/Types.h"

#include "engine/content/ContentChecks.h"
#include "settings/configuration/ConfigurationChecks.h"
#include "settings/configuration/GameConfigDTO.h"
#include "settings/configuration/GameConfigService.h"

namespace vantor {

void RegisterSettingsConfigurationTypes() {
  engine::TypeRegistry::Current().Add<GameConfigDTO, GameConfigService>();
  engine::ContentChecks::Current().Add(&CheckConfiguration);
}

}  // namespace vantor
