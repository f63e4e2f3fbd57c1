#include "engine/types/Type.h"
#include "session/reports/ArcadeGameEventsService.h"
#include "session/reports/LaunchHeartbeatTrackerService.h"
#include "session/reports/NavigationEventsService.h"

namespace vantor {

void RegisterSessionReportsTypes() {
  engine::TypeRegistry::Current()
      .Add<ArcadeGameEventsService, LaunchHeartbeatTrackerService, NavigationEventsService>();
}

}  // namespace vantor
