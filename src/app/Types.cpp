#include "app/Types.h"

#include "core/async/Types.h"
#include "framework/startup/Types.h"

namespace Game {

void RegisterTypes() {
  Zelkor::RegisterAsyncTypes();
  Zelkor::RegisterStartupTypes();
}

}  // namespace Game
