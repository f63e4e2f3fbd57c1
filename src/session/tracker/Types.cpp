/*
 * Adds the session tracker and the crash detector to the engine's type registry.
 */
#include "engine/types/Type.h"
#include "session/tracker/CrashDetectorService.h"
#include "session/tracker/SessionTrackerService.h"

namespace vantor {

void RegisterSessionTrackerTypes() {
  engine::TypeRegistry::Current().Add<SessionTrackerService, CrashDetectorService>();
}

}  // namespace vantor
