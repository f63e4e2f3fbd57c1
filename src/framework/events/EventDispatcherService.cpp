/*
 * Creates the dispatcher when the service starts and drops it on reset; a repeated start replaces
 * it, and the old listeners are gone.
 */
#include "framework/events/EventDispatcherService.h"

#include "engine/types/Describe.h"

namespace vantor {

void EventDispatcherService::Describe(engine::TypeBuilder& type) {
  type.Class<EventDispatcherService>("EventDispatching.EventDispatcherService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> EventDispatcherService::AsyncInit() {
  if (_dispatcher) _dispatcher->Dispose();
  _dispatcher = engine::New<Dispatcher>();
  co_return ServiceInitializationResponse::Success;
}

void EventDispatcherService::ResetService() {
  // The field is emptied before Dispose, so whatever calls back finds no bus.
  if (const auto dispatcher = std::exchange(_dispatcher, {})) dispatcher->Dispose();
}

}  // namespace vantor
