/*
 * Adds EventDispatcherService and ApplicationEventsController to the current type registry.
 */
#include "framework/events/ApplicationEvents.h"

namespace vantor {

void RegisterFrameworkEventsTypes() {
  engine::TypeRegistry::Current().Add<EventDispatcherService, ApplicationEventsController>();
}

}  // namespace vantor
