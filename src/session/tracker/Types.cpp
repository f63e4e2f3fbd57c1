#include "session/tracker/Types.h"

#include "engine/types/Type.h"
#include "session/tracker/CrashDetectorService.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

void RegisterSessionTrackerTypes() {
  auto& registry = engine::TypeRegistry::Current();
  registry.Add<SessionTrackerService>();
  registry.Add<CrashDetectorService>();
}

}  // namespace vantor
