#include "framework/events/Types.h"

#include "framework/events/ApplicationEvents.h"
#include "framework/events/Managers.h"

namespace vantor {

void RegisterEventsTypes() {
  engine::TypeRegistry::Current().Add<EventDispatcherService, ManagersLocatorService, ApplicationEventsController>();
}

}  // namespace vantor
