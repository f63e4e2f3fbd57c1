/*
 * Makes the overlay components known to the type registry in one call. A component described here
 * by its own Describe also has to be named in this list to be registered by it.
 */
#include "devtools/overlays/FPSCounter.h"
#include "devtools/overlays/MemoryConsumption.h"
#include "devtools/overlays/NotificationCommands.h"
#include "devtools/overlays/NotificationView.h"
#include "devtools/overlays/PerformanceStatsService.h"
#include "devtools/overlays/PerformanceStatsUI.h"
#include "devtools/overlays/UtilityFunctions.h"

namespace vantor {

void RegisterDevtoolsOverlaysTypes() {
  engine::TypeRegistry::Current()
      .Add<NotificationView, NotificationText, NotificationCommands, FPSCounter, MemoryConsumption, UtilityFunctions,
           PerformanceStatsService, PerformanceStatsHud, PerformanceStatsUI, SceneStatsUI, FpsGroupUI>();
}

}  // namespace vantor
