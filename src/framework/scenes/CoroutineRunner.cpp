/*
 * Starts routines on a component of its own and remembers who asked for each, so that a requester
 * can stop its own and no others. Entries leave the list when they are stopped, or at the next
 * start after they complete. Dispose ends everything, and later starts return an empty task.
 */
#include "framework/scenes/CoroutineRunner.h"

#include "core/async/TasksExtensions.h"
#include "engine/scene/Scene.h"

namespace vantor {

CoroutineRunner::CoroutineRunner() {
  const auto object = engine::SceneObject::Create("CoroutineRunner");
  engine::SceneWorld::Current().KeepForever(*object);
  _runner = &object->Add<engine::Component>();
}

engine::TaskBase CoroutineRunner::StartCoroutine(const engine::Shared* requester, const Routine& routine) {
  if (requester == nullptr || !_runner) return {};
  std::erase_if(_running, [](const Running& running) { return running.routine.IsCompleted(); });
  const engine::TaskBase started = _runner->StartRoutine(routine);
  // The caller may ignore the returned task, so a failure is sent to the log from here.
  started.Forget(LogTaskException);
  _running.push_back({requester, started});
  return started;
}

template <class F>
void CoroutineRunner::StopIf(F&& isMeant) {
  // A routine that ends may come back here.
  std::vector<Running> stopped;
  std::erase_if(_running, [&](const Running& running) {
    if (!isMeant(running)) return false;
    stopped.push_back(running);
    return true;
  });
  for (const Running& running : stopped) {
    // Checked on each pass, because a routine being stopped may dispose this runner.
    if (_runner) _runner->StopRoutine(running.routine);
  }
}

void CoroutineRunner::StopCoroutine(const engine::Shared* requester, const engine::TaskBase& routine) {
  StopIf([&](const Running& running) { return running.requester == requester && running.routine == routine; });
}

void CoroutineRunner::StopAllCoroutines(const engine::Shared* requester) {
  StopIf([&](const Running& running) { return running.requester == requester; });
}

void CoroutineRunner::Dispose() {
  _running.clear();
  // With the field emptied first, a second Dispose, such as the destructor's, does nothing, and a
  // routine that ends here can't start another.
  if (const auto runner = std::exchange(_runner, {})) {
    runner->StopAllRoutines();
    Destroy(engine::Ref(&runner->Owner()));
  }
}

}  // namespace vantor
