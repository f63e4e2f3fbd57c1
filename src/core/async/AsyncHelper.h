#pragma once

#include <functional>
#include <vector>

#include "engine/base/Cancellation.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

namespace vantor {

// Ends with the source, or as cancelled. It listens until then.
engine::Task<> WaitAction(engine::TaskCompletionSource<> source, engine::Subscription listening,
                          engine::CancellationToken cancellationToken);

// Ends when the event comes the next time, such as a click, or as cancelled.
template <class... Args>
engine::Task<> WaitAction(engine::Event<void(Args...)>& event, engine::CancellationToken cancellationToken = {}) {
  const engine::TaskCompletionSource<> source;
  return WaitAction(source, event.Subscribe([source](Args...) { source.TrySetResult(); }),
                    std::move(cancellationToken));
}

// Begins all of them with the same token, ends with the first that ends, however it does, and cancels the others. A
// failure is logged.
using CancelableTask = std::function<engine::TaskBase(engine::CancellationToken)>;
engine::Task<> WaitAnyCancelable(std::vector<CancelableTask> tasks);

}  // namespace vantor
