/*
 * Adds the scene config, the scene logic classes and NewDayRestart to the current type registry in
 * one chained call.
 */
#include "app/scenes/EntrySceneSelector.h"
#include "app/scenes/GameplaySceneLogic.h"
#include "app/scenes/MetaSceneLogic.h"
#include "app/scenes/NewDayRestart.h"

namespace vantor {

void RegisterAppScenesTypes() {
  engine::TypeRegistry::Current()
      .Add<EntrySceneSelectorSceneConfigSO, EntrySceneSelectorSceneLogic, VantorPersistentSceneLogic,
           GameplaySceneLogic, MetaSceneLogic, NewDayRestart>();
}

}  // namespace vantor
