#include "player/saves/GameProgressionService.h"

namespace vantor {

void RegisterPlayerSavesTypes() {
  engine::TypeRegistry::Current()
      .Add<GameProgressionService, GameProgressionServiceSettings, GameProgressionProvider>();
}

}  // namespace vantor
