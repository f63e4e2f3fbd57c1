/*
 * Adds GameConfigDTO and GameConfigService to the current type registry, and CheckConfiguration to
 * the content checks that go with them.
 */
#include "configuration/game/ConfigurationChecks.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "engine/content/ContentChecks.h"

namespace vantor {

void RegisterConfigurationGameTypes() {
  engine::TypeRegistry::Current().Add<GameConfigDTO, GameConfigService>();
  engine::ContentChecks::Current().Add(&CheckConfiguration);
}

}  // namespace vantor
