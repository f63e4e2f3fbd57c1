/*
 * Adds the loading settings and the two scene components to the current type registry.
 */
#include "app/road/BootstrapSceneLogic.h"
#include "app/road/GameLoadingConfig.h"
#include "app/road/PersistentSceneLogic.h"

namespace vantor {

void RegisterAppRoadTypes() {
  engine::TypeRegistry::Current().Add<GameLoadingConfig, BootstrapSceneLogic, PersistentSceneLogic>();
}

}  // namespace vantor
