#include "app/Types.h"

#include "core/async/Types.h"
#include "framework/events/Types.h"
#include "framework/scenes/Types.h"
#include "framework/startup/Types.h"

namespace Game {

void RegisterTypes() {
  Zelkor::RegisterAsyncTypes();
  Zelkor::RegisterStartupTypes();
  Core::RegisterEventsTypes();
  Zelkor::RegisterScenesTypes();
}

}  // namespace Game
