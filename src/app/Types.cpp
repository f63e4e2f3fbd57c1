/*
 * Registers the types of the game's rooms in one call, by running the registration function of
 * each room's header in turn; a new room needs both its include and its call here.
 */
#include "app/Types.h"

#include "app/road/Types.h"
#include "app/sample/Types.h"
#include "assets/address/Types.h"
#include "assets/pools/Types.h"
#include "core/async/Types.h"
#include "core/helpers/Types.h"
#include "framework/analytics/Types.h"
#include "framework/events/Types.h"
#include "framework/scenes/Types.h"
#include "framework/startup/Types.h"
#include "framework/storage/Types.h"
#include "framework/time/Types.h"
#include "ui/components/Types.h"
#include "ui/loading/Types.h"
#include "ui/sound/Types.h"
#include "ui/views/Types.h"

namespace vantor {

// The calls go from core and framework through assets and interface to the app's own rooms.
void RegisterTypes() {
  RegisterAsyncTypes();
  RegisterHelpersTypes();
  RegisterStartupTypes();
  RegisterEventsTypes();
  RegisterTimeTypes();
  RegisterStorageTypes();
  RegisterScenesTypes();
  RegisterAnalyticsTypes();
  RegisterAddressTypes();
  RegisterPoolsTypes();
  RegisterUiSoundTypes();
  RegisterUiComponentsTypes();
  RegisterUiViewsTypes();
  RegisterUiLoadingTypes();
  RegisterRoadTypes();
  RegisterSampleTypes();
}

}  // namespace vantor
