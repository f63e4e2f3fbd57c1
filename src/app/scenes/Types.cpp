#include "app/scenes/EntrySceneSelector.h"
#include "app/scenes/GameplaySceneLogic.h"
#include "app/scenes/MetaSceneLogic.h"

namespace vantor {

void RegisterAppScenesTypes() {
  engine::TypeRegistry::Current()
      .Add<EntrySceneSelectorSceneConfigSO, EntrySceneSelectorSceneLogic, VantorPersistentSceneLogic,
           GameplaySceneLogic, MetaSceneLogic>();
}

}  // namespace vantor
