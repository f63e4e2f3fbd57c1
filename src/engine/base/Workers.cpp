/*
 * Runs functions on a few threads that share one queue, and ends tasks for them. Without fixed
 * frames the worker completes the task right after the work; with them FinishDue does it when the
 * next frame comes, in the order of asking, and blocks until the work is ready. The list of
 * awaited results has no lock, so Await and FinishDue must be called from the same thread.
 */
#include "engine/base/Workers.h"

#include <algorithm>

namespace engine {

Workers::~Workers() {
  {
    std::lock_guard lock(_mutex);
    _closing = true;
  }
  _changed.notify_all();
  for (std::thread& thread : _threads) thread.join();
}

void Workers::Run(std::function<void()> work) {
  std::lock_guard lock(_mutex);
  _work.push_back(std::move(work));
  // hardware_concurrency may return 0 when it doesn't know, hence the lower bound.
  const size_t most = std::max(2u, std::thread::hardware_concurrency());
  // At the end the threads that are there do what is left.
  if (!_closing && _idle < _work.size() && _threads.size() < most) _threads.emplace_back([this] { Loop(); });
  _changed.notify_one();
}

Task<> Workers::Await(std::function<void()> work) {
  const TaskCompletionSource<> done;
  if (_areFramesFixed) {
    const auto awaited = std::make_shared<Awaited>(App::Current().Time().frame + 1, done);
    _awaited.push_back(awaited);
    Run([awaited, work = std::move(work)] {
      work();
      awaited->isReady = true;
      awaited->isReady.notify_one();
    });
  } else {
    Run([done, work = std::move(work)] {
      work();
      done.TrySetResult();
    });
  }
  return done.GetTask();
}

void Workers::FinishDue(int frame) {
  while (!_awaited.empty() && _awaited.front()->dueFrame <= frame) {
    const auto awaited = std::move(_awaited.front());
    _awaited.pop_front();
    awaited->isReady.wait(false);
    awaited->done.TrySetResult();
  }
}

void Workers::Loop() {
  std::unique_lock lock(_mutex);
  while (true) {
    ++_idle;
    _changed.wait(lock, [this] { return _closing || !_work.empty(); });
    --_idle;
    // No work here means closing; what is queued is done first.
    if (_work.empty()) return;
    std::function<void()> work = std::move(_work.front());
    _work.pop_front();
    lock.unlock();
    work();
    // Freed without the lock, as destroying what it holds may take long or call Run, which locks
    // the same mutex.
    work = nullptr;
    lock.lock();
  }
}

}  // namespace engine
