#pragma once

#include <atomic>
#include <mutex>

#include "core/services/Service.h"
#include "engine/scene/Component.h"

namespace vantor {

// Actions that wait for the next drain, from any thread. Those added during a drain wait for the one after it.
template <class... Args>
class ActionsExecutor {
 public:
  using Action = std::function<void(Args...)>;

  // A persistent action runs in every drain until Reset.
  void AddAction(Action action, bool isPersistent = false) {
    if (!action) throw engine::ArgumentNullError("action");
    std::lock_guard lock(_mutex);
    (isPersistent ? _persistent : _once).push_back(std::move(action));
    _isDirty = true;
  }

  // Runs those that are there: first the others, then the persistent ones. One that fails is logged.
  void Process(Args... args) {
    if (!_isDirty) return;
    std::vector<Action> running = std::exchange(_running, {});
    int resets;
    {
      std::lock_guard lock(_mutex);
      resets = _resets;
      running.swap(_once);
      running.insert(running.end(), _persistent.begin(), _persistent.end());
      _isDirty = !_persistent.empty();
    }
    for (const Action& action : running) {
      if (_resets != resets) break;
      try {
        action(args...);
      } catch (...) {
        engine::LogCallbackError();
      }
    }
    running.clear();
    _running = std::move(running);  // its memory serves the next drain
  }

  // Drops all actions, also those that the drain under way still has before it.
  void Reset() {
    std::vector<Action> once, persistent;  // freed after the lock: they may come back here
    std::lock_guard lock(_mutex);
    once.swap(_once);
    persistent.swap(_persistent);
    _isDirty = false;
    ++_resets;
  }

 private:
  std::mutex _mutex;
  std::atomic<bool> _isDirty{false};
  std::atomic<int> _resets{0};
  std::vector<Action> _once, _persistent, _running;
};

// The way from other threads to the main one. Actions run in the next hook of their kind.
class MainThreadExecutor : public engine::Component, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);

  void ExecuteInUpdate(std::function<void()> action) { _update.AddAction(std::move(action)); }
  void ExecuteInLateUpdate(std::function<void()> action) { _lateUpdate.AddAction(std::move(action)); }
  void ExecuteInFixedUpdate(std::function<void()> action) { _fixedUpdate.AddAction(std::move(action)); }
  // At the next change of focus, or at each; with whether it was gained.
  void ExecuteOnApplicationFocus(std::function<void(bool)> action) { _focus.AddAction(std::move(action)); }
  void ExecuteOnEachApplicationFocus(std::function<void(bool)> action) { _focus.AddAction(std::move(action), true); }

  // Starts a routine of this component.
  void ExecuteCoroutine(std::function<engine::Task<>()> routine);
  void StopAllCoroutines() { StopAllRoutines(); }  // on the main thread

  // Ends like the task, on the main thread and not before the next frame; as cancelled when the service is reset first.
  template <class T>
  engine::Task<T> RunTask(engine::Task<T> task) {
    engine::TaskCompletionSource<T> done;
    // Goes when nobody will end the task any more.
    std::shared_ptr<void> last(nullptr, [done](void*) { done.TrySetCancelled(); });
    ExecuteInUpdate([done, task, last] {
      task.OnDone([done, task, last] {
        if (const std::exception_ptr error = task.Error()) {
          done.TrySetError(error);
        } else {
          done.TrySetResult(task.Result());
        }
      });
    });
    return done.GetTask();
  }

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  void OnFrame() override { _update.Process(); }
  void OnLateFrame() override { _lateUpdate.Process(); }
  void OnFixedStep() override { _fixedUpdate.Process(); }
  void OnFocus(bool focus) override { _focus.Process(focus); }

 private:
  ActionsExecutor<> _update, _lateUpdate, _fixedUpdate;
  ActionsExecutor<bool> _focus;
};

}  // namespace vantor
