/*
 * Waits for an event or for the first of several tasks, with cancellation. Tasks are started in
 * order under one shared token, which is cancelled once one has ended.
 */
#include "core/async/AsyncHelper.h"

#include "core/async/TasksExtensions.h"
#include "engine/base/Waits.h"

namespace vantor {

engine::Task<> WaitAction(engine::TaskCompletionSource<> source, engine::Subscription listening,
                          engine::CancellationToken cancellationToken) {
  // Held with the listening until the wait ends; dropping either earlier could leave it waiting.
  const engine::Subscription cancellation = cancellationToken.Register([source] { source.TrySetCancelled(); });
  co_await source.GetTask();
}

engine::Task<> WaitAnyCancelable(std::vector<CancelableTask> tasks) {
  const engine::CancellationTokenSource others;
  std::vector<engine::TaskBase> started;
  for (const CancelableTask& task : tasks) {
    // Empty functions and empty tasks are skipped.
    if (!task) continue;
    engine::TaskBase begun = task(others.Token());
    if (!begun) continue;
    begun.Forget(LogTaskException);
    started.push_back(std::move(begun));
  }
  co_await engine::WhenAny(std::move(started));
  others.Cancel();
}

}  // namespace vantor
