#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/LogConsole.h"

namespace engine {

class Clock;
class Random;
class Scheduler;
class Workers;

// The stages of a frame, in their order. A capability adds its work to the stage where it belongs.
enum class Stage {
  Input,        // devices are read, input actions and pointer events fire
  FixedSteps,   // once for each fixed step that the frame has time for
  PostedWork,   // what other threads handed over
  Updates,      // update hooks of components
  Waits,        // routines and tasks whose time, frame or condition has come
  Motion,       // tweens and animations
  LateUpdates,  // late hooks of components
  Destruction,  // what was asked to go goes
  Layout,       // interface is laid out where something changed
  Rendering,    // notices before cameras and canvases, then the picture
  FrameEnd,     // waits for the end of the frame; afterwards Destruction runs once more
  Count
};

// The times of the current frame; constant within it, but for what code sets.
struct FrameTime {
  double time = 0;          // scaled seconds since start
  double unscaledTime = 0;  // seconds since start at the frame's beginning
  float delta = 0;          // scaled and capped by maximumDelta
  float unscaledDelta = 0;
  float timeScale = 1;
  float slowestHold = 1;    // whoever slows the game for a while takes a TimeScaleHold; both numbers count
  float fixedStep = 0.02f;  // 0 means no fixed steps
  float maximumDelta = 1.0f / 3;
  int frame = 0;
  int targetFrameRate = 60;  // 0 or less means as fast as the machine goes
};

struct AppOptions {
  std::shared_ptr<engine::Clock> clock;  // the system's when absent
  double step = 0;                       // fixed frame time in seconds; 0 follows the clock
  uint64_t seed = 0;                     // of the shared random generator; 0 draws one
};

// The running engine: one object that owns all state, without statics of its own, so that a test can start and end
// several one after another. State that the game would keep in statics hangs on it too, see Static. The thread that
// makes it is the main thread.
class App {
 public:
  explicit App(AppOptions options = {});
  // Ends the application: objects get their disable and destroy hooks, worker functions under way are waited for, tasks
  // that still wait are dropped, statics go in reverse order of their making.
  ~App();
  App(const App&) = delete;
  App& operator=(const App&) = delete;

  // The running one. Current throws when there is none, Active answers none.
  static App& Current() {
    App* app = Active();
    if (app == nullptr) ThrowNone();
    return *app;
  }
  static App* Active() noexcept { return _active.load(std::memory_order_acquire); }

  bool IsMainThread() const noexcept;
  // Runs a function on the main thread with the next posted work. From any thread that ends before the application;
  // what comes too late is freed and not run.
  void Post(std::function<void()> work);

  // The loop.
  void On(Stage stage, std::function<void()> work);
  // Hears when a stage is over, with all that belongs to it. For whoever measures them.
  std::function<void(Stage)> StageEnded;
  void RunFrame();
  // Frames at the target rate until Quit.
  int Run();
  // Raises focus lost and Quitting, then ends Run after the current frame. The first exit code holds.
  void Quit(int exitCode = 0);
  bool IsQuitting() const noexcept { return _quitting; }
  // From the beginning of the destructor on.
  bool IsEnding() const noexcept { return _ending; }

  // Focus, pause and quit: the hooks of components come first, then the events.
  bool HasFocus() const noexcept { return _focus; }
  void SetFocus(bool focus);
  void SetPaused(bool paused);
  Event<void(bool)> FocusHooks, PauseHooks;
  Event<void()> QuitHooks;
  Event<void(bool)> FocusChanged, PauseChanged;
  Event<void()> Quitting;
  // Called first when the application ends, in reverse order.
  void OnEnd(std::function<void()> work);

  FrameTime& Time() noexcept { return _time; }
  engine::Clock& Clock() noexcept { return *_clock; }
  LogConsole& Console() noexcept { return _console; }
  engine::Random& Random() noexcept { return *_random; }
  engine::Scheduler& Scheduler() noexcept { return *_scheduler; }
  engine::Workers& Workers();

  // The one T of this application, made at first use. Registries, caches and singletons live here. For the main thread.
  template <class T>
  T& Static() {
    static const size_t index = NextStaticIndex();
    if (index < _statics.size() && _statics[index] != nullptr) return *static_cast<T*>(_statics[index]);
    // The maker may ask for other statics, so the list can grow meanwhile.
    T* created = new T();
    KeepStatic(index, created, [](void* object) { delete static_cast<T*>(object); });
    return *created;
  }

 private:
  [[noreturn]] static void ThrowNone();
  static size_t NextStaticIndex();
  void KeepStatic(size_t index, void* object, void (*free)(void*));
  void RunStage(Stage stage);
  void RunFixedSteps();
  void RunPostedWork();
  void DropPostedWork();
  void WaitForNextFrame(double frameBegin);

  struct Posted;
  static inline std::atomic<App*> _active{nullptr};  // the only mutable static of the engine: which application runs
  double _step;
  FrameTime _time;
  double _fixedTime = 0;
  bool _focus = false, _paused = false, _quitting = false;
  std::atomic<bool> _ending = false;  // workers ask for it, too
  int _exitCode = 0;
  std::shared_ptr<engine::Clock> _clock;
  LogConsole _console;
  std::unique_ptr<Posted> _posted;
  std::unique_ptr<engine::Random> _random;
  std::unique_ptr<engine::Scheduler> _scheduler;
  std::unique_ptr<engine::Workers> _workers;
  // A capability may begin, and add its work, while a stage runs: that must not move the function that is running.
  std::vector<std::deque<std::function<void()>>> _stages;
  std::vector<std::function<void()>> _endings;
  std::vector<void*> _statics;
  std::vector<std::pair<size_t, void (*)(void*)>> _staticOrder;
};

inline FrameTime& Time() { return App::Current().Time(); }

}  // namespace engine
