#include "framework/scenes/Types.h"

#include "framework/scenes/ScenesCommands.h"
#include "framework/scenes/ScenesService.h"
#include "framework/scenes/TimeService.h"

void Zelkor::RegisterScenesTypes() {
  engine::TypeRegistry::Current()
      .Add<Scenes::ScenesService, Scenes::ScenesServiceSettings, Scenes::ScenesCommands, Utils::TimeService>();
}
