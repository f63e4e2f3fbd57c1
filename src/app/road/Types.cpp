#include "app/road/Types.h"

#include "app/road/BootstrapSceneLogic.h"
#include "app/road/GameLoadingConfig.h"
#include "app/road/PersistentSceneLogic.h"

void Zelkor::RegisterRoadTypes() {
  using namespace GameLoading;
  engine::TypeRegistry::Current().Add<GameLoadingConfig, BootstrapSceneLogic, PersistentSceneLogic>();
}
