#include "framework/events/Types.h"

#include "framework/events/ApplicationEvents.h"
#include "framework/events/Managers.h"

void Game::Core::RegisterEventsTypes() {
  engine::TypeRegistry::Current()
      .Add<EventDispatching::EventDispatcherService, Managers::ManagersLocatorService,
           ApplicationEvents::ApplicationEventsController>();
}
