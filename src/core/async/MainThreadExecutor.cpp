/*
 * Describes the component to the engine and holds the service's start and reset; the queues
 * themselves are drained by the hooks in the header.
 */
#include "core/async/MainThreadExecutor.h"

#include "engine/types/Describe.h"

namespace vantor {

void MainThreadExecutor::Describe(engine::TypeBuilder& type) {
  type.Class<MainThreadExecutor>("Zelkor.MainThreadExecutor").Base<engine::Component>();
}

void MainThreadExecutor::ExecuteCoroutine(std::function<engine::Task<>()> routine) {
  // Thrown at the caller, where a later failure would only be logged by the drain.
  if (!routine) throw engine::ArgumentNullError("routine");
  ExecuteInUpdate([this, routine = std::move(routine)] { StartRoutine(routine).Forget(); });
}

engine::Task<ServiceInitializationResponse> MainThreadExecutor::AsyncInit() {
  co_return ServiceInitializationResponse::Success;
}

// Freeing a queued RunTask action also ends its task as cancelled.
void MainThreadExecutor::ResetService() {
  _update.Reset();
  _lateUpdate.Reset();
  _fixedUpdate.Reset();
  _focus.Reset();
}

}  // namespace vantor
