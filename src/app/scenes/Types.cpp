#include "app/scenes/Types.h"

#include "app/scenes/EntrySceneSelector.h"
#include "app/scenes/GameplaySceneLogic.h"
#include "app/scenes/MetaPage.h"

namespace vantor {

void RegisterAppScenesTypes() {
  engine::TypeRegistry::Current()
      .Add<EntrySceneSelectorSceneConfigSO, EntrySceneSelectorSceneLogic, VantorPersistentSceneLogic,
           GameplaySceneLogic, MetaPage, MetaSceneLogic>();
}

}  // namespace vantor
