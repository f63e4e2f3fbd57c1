/*
 * Drives the frame loop and owns what lives as long as the application. Run repeats RunFrame,
 * which advances the times and then runs the stages in order, with posted work and the scheduler's
 * wakes in between. Errors thrown by stage work, posted work and endings are logged, so that one
 * doesn't keep the others from running. Post takes work from other threads under a lock; the stage
 * lists and statics have none and belong to the main thread.
 */
#include "engine/base/App.h"

#include <algorithm>
#include <mutex>
#include <random>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Waits.h"
#include "engine/base/Workers.h"

namespace engine {

// The flag lets a frame without posted work pass without taking the lock. The two lists trade
// places at each run, so their memory is used again.
struct App::Posted {
  const std::thread::id mainThread = std::this_thread::get_id();
  std::mutex mutex;
  std::atomic<bool> any{false};
  std::vector<std::function<void()>> work;
  std::vector<std::function<void()>> running;
};

App::App(AppOptions options)
    : _step(options.step),
      _clock(options.clock ? std::move(options.clock) : std::make_shared<SystemClock>()),
      _posted(std::make_unique<Posted>()),
      _random(std::make_unique<engine::Random>(options.seed != 0 ? options.seed : std::random_device{}())),
      _scheduler(std::make_unique<engine::Scheduler>()),
      _stages(static_cast<size_t>(Stage::Count)) {
  App* none = nullptr;
  // Succeeds only while no application is set. A constructor that throws runs no destructor, so
  // the first application stays the active one.
  if (!_active.compare_exchange_strong(none, this)) throw InvalidOperationError("An application already runs.");
}

App::~App() {
  _ending = true;
  while (!_endings.empty()) {
    // Taken off the list before it runs, so an ending may add another, which then runs next.
    auto work = std::move(_endings.back());
    _endings.pop_back();
    try {
      work();
    } catch (...) {
      LogCallbackError();
    }
  }
  // The workers go before the posted work runs, so that what their last functions post still gets
  // its turn.
  _workers.reset();
  RunPostedWork();
  // Destructors may begin new work and ask for statics that have gone.
  do {
    _workers.reset();
    _scheduler->DropAll();
    DropPostedWork();
    while (!_staticOrder.empty()) {
      const auto [index, free] = _staticOrder.back();
      _staticOrder.pop_back();
      // The slot is emptied before the object is freed. A destructor that asks for the same static
      // gets a new one instead of the dying one, and the loop frees that as well.
      free(std::exchange(_statics[index], nullptr));
    }
    for (auto& stage : _stages) stage.clear();
  } while (_workers || _posted->any || !_staticOrder.empty());
  _scheduler->DropAll();
  // Cleared last, because the destructors above may still call Current.
  _active = nullptr;
}

void App::ThrowNone() { throw InvalidOperationError("No application runs."); }

bool App::IsMainThread() const noexcept { return std::this_thread::get_id() == _posted->mainThread; }

engine::Workers& App::Workers() {
  if (!_workers) _workers = std::make_unique<engine::Workers>(_step > 0);
  return *_workers;
}

// Numbers are given once per type for the whole process, so a type keeps its index from one
// application to the next while each application has its own objects.
size_t App::NextStaticIndex() {
  static std::atomic<size_t> next{0};
  return next++;
}

void App::KeepStatic(size_t index, void* object, void (*free)(void*)) {
  // Earlier applications may have used up the lower numbers: index 5 in a fresh one makes six
  // slots, five of them null.
  if (index >= _statics.size()) _statics.resize(index + 1, nullptr);
  _statics[index] = object;
  // Noted once the object is made, so statics that its constructor asked for stand before it and
  // are freed after it.
  _staticOrder.emplace_back(index, free);
}

void App::Post(std::function<void()> work) {
  std::lock_guard lock(_posted->mutex);
  _posted->work.push_back(std::move(work));
  _posted->any = true;
}

void App::RunPostedWork() {
  if (!_posted->any) return;
  {
    // The lock covers only the swap. Work that posts more doesn't block itself, and the new work
    // waits for the next run.
    std::lock_guard lock(_posted->mutex);
    _posted->any = false;
    _posted->running.swap(_posted->work);
  }
  for (auto& work : _posted->running) {
    try {
      work();
    } catch (...) {
      LogCallbackError();
    }
  }
  _posted->running.clear();
}

void App::DropPostedWork() {
  // Declared before the lock and so freed after it: what the functions hold may post again while
  // it is destroyed.
  std::vector<std::function<void()>> dropped;
  const std::lock_guard lock(_posted->mutex);
  _posted->any = false;
  dropped.swap(_posted->work);
}

void App::On(Stage stage, std::function<void()> work) {
  _stages[static_cast<size_t>(stage)].push_back(std::move(work));
}
void App::OnEnd(std::function<void()> work) { _endings.push_back(std::move(work)); }

void App::RunStage(Stage stage) {
  auto& list = _stages[static_cast<size_t>(stage)];
  // Goes by index and asks for the size each time, since work may add to its own stage; the
  // addition runs in the same pass.
  for (size_t i = 0; i < list.size(); ++i) {
    try {
      list[i]();
    } catch (...) {
      LogCallbackError();
    }
  }
}

void App::RunFixedSteps() {
  if (_time.fixedStep <= 0) {
    _fixedTime = _time.time;  // steps that come later don't make up for it
    return;
  }
  // With steps of 0.02 and the time at 0.05, two steps run and 0.01 is left over; at 0.10 three
  // more follow.
  while (_time.fixedStep > 0 && _fixedTime + _time.fixedStep <= _time.time) {  // a step may switch them off
    _fixedTime += _time.fixedStep;
    RunStage(Stage::FixedSteps);
  }
}

void App::RunFrame() {
  _clock->BeginFrame(_step);
  const double now = _clock->RealTime();
  _time.unscaledDelta = static_cast<float>(_step > 0 ? _step : now - _time.unscaledTime);
  _time.unscaledTime = now;
  // A frame of 2 s counts as a third of a second. The two scales don't multiply: with 0.2 and a
  // hold of 0.5 the game runs at 0.2.
  _time.delta = std::min(_time.unscaledDelta, _time.maximumDelta) * std::min(_time.timeScale, _time.slowestHold);
  _time.time += _time.delta;
  ++_time.frame;
  _scheduler->BeginFrame();
  const auto end = [this](Stage stage) {
    if (StageEnded) StageEnded(stage);
  };

  RunStage(Stage::Input);
  end(Stage::Input);
  RunFixedSteps();
  end(Stage::FixedSteps);
  if (_workers) _workers->FinishDue(_time.frame);
  RunPostedWork();
  RunStage(Stage::PostedWork);
  end(Stage::PostedWork);
  RunStage(Stage::Updates);
  end(Stage::Updates);
  _scheduler->WakeFrame();
  RunStage(Stage::Waits);
  end(Stage::Waits);
  RunStage(Stage::Motion);
  end(Stage::Motion);
  RunStage(Stage::LateUpdates);
  end(Stage::LateUpdates);
  RunStage(Stage::Destruction);
  end(Stage::Destruction);
  RunStage(Stage::Layout);
  end(Stage::Layout);
  RunStage(Stage::Rendering);
  end(Stage::Rendering);
  _scheduler->WakeEndOfFrame();
  RunStage(Stage::FrameEnd);
  // Frees what the waits for the end of the frame gave up, before the next frame. StageEnded hears
  // of it as part of FrameEnd.
  RunStage(Stage::Destruction);
  end(Stage::FrameEnd);
}

void App::WaitForNextFrame(double frameBegin) {
  if (_step > 0 || _time.targetFrameRate <= 0) return;
  constexpr int kUnseenRate = 10;  // while it is paused
  const int rate = _paused ? std::min(_time.targetFrameRate, kUnseenRate) : _time.targetFrameRate;
  // At 60 frames a second, a frame that took 10 ms leaves about 6.7 ms to sleep. A late frame
  // leaves nothing and the next begins at once.
  const double rest = frameBegin + 1.0 / rate - _clock->RealTime();
  if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
}

int App::Run() {
  while (!_quitting) {
    const double begin = _clock->RealTime();
    RunFrame();
    WaitForNextFrame(begin);
  }
  return _exitCode;
}

void App::Quit(int exitCode) {
  if (_quitting) return;
  // Set before the hooks run, so a Quit called from one of them returns at once and can't change
  // the exit code.
  _quitting = true;
  _exitCode = exitCode;
  SetFocus(false);
  QuitHooks.Raise();
  Quitting.Raise();
}

void App::SetFocus(bool focus) {
  if (_focus == focus) return;
  // Stored before the events, so listeners already see the new state and a repeated call from one
  // of them ends here. SetPaused keeps the same order.
  _focus = focus;
  FocusHooks.Raise(focus);
  FocusChanged.Raise(focus);
}

void App::SetPaused(bool paused) {
  if (_paused == paused) return;
  _paused = paused;
  PauseHooks.Raise(paused);
  PauseChanged.Raise(paused);
}

}  // namespace engine
