#pragma once

#include <functional>
#include <vector>

#include "engine/base/Task.h"

namespace vantor {

class MainThreadExecutor;

// Steps that run one after another, once or again and again, as a routine of the main-thread executor:
//
//   Sequence::Create()->AddFrameDelay(1).AddAction(refresh).Run(0);
class Sequence : public engine::Shared {
 public:
  using Routine = std::function<engine::Task<>()>;

  static engine::Ptr<Sequence> Create() { return engine::New<Sequence>(); }

  // A frame passes after an action.
  Sequence& AddAction(std::function<void()> action);
  template <class F>
    requires std::is_base_of_v<engine::TaskBase, std::invoke_result_t<F&>>
  Sequence& AddAction(F routine) {
    _registeredCoroutines.push_back(std::move(routine));
    return *this;
  }
  // The other's steps of this moment.
  Sequence& AddSequence(const Sequence& other);
  Sequence& WaitUntil(std::function<bool()> condition);
  Sequence& AddDelay(float seconds);  // of game time
  Sequence& AddRealTimeDelay(float seconds);
  Sequence& AddFrameDelay(int frameCount);
  void Clear() { _registeredCoroutines.clear(); }

  // They do nothing while the sequence runs. The delays are seconds of game time; -1 repeats for ever.
  void Run(float delay) { RunRepeat(1, delay, 0); }
  void RunRepeat(int numberOfRepeat, float initialDelay, float repeatRate);
  void RunOn(MainThreadExecutor& executor, float initialDelay, float repeatRate, int numberOfRepeat);
  bool IsRunning() const { return _isRunning; }
  void Stop() { _stop = true; }        // after the last step
  void StopNow() { _stopNow = true; }  // before the next step

  // A sequence of one action or routine, which runs already.
  template <class F>
  static engine::Ptr<Sequence> Run(F function, float delay) {
    return RunRepeat(std::move(function), 1, delay, 0);
  }
  template <class F>
  static engine::Ptr<Sequence> RunRepeat(F function, int numberOfRepeat, float initialDelay, float repeatRate) {
    auto sequence = Create();
    sequence->AddAction(std::move(function)).RunRepeat(numberOfRepeat, initialDelay, repeatRate);
    return sequence;
  }

 private:
  engine::Task<> RunSteps(float initialDelay, float repeatRate, int numberOfRepeat);

  std::vector<Routine> _registeredCoroutines;
  bool _isRunning = false, _stop = false, _stopNow = false;
};
}  // namespace vantor
