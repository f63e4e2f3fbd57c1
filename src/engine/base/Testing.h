#pragma once

#include <algorithm>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Task.h"

namespace engine {

// Lists the types of all rooms that the program is made of. The build writes it for each test program.
void RegisterTypesOfRooms();

// An application for one test: it knows all types, time moves by a fixed step each frame, and the log is recorded.
// Errors and exceptions that the test didn't ask about with Logged stay in the log for it to compare.
class TestApp {
 public:
  explicit TestApp(double step = 0.02, std::unique_ptr<engine::Clock> clock = std::make_unique<SteppedClock>())
      : app(AppOptions{std::move(clock), step, 1}) {
    app.Console().SetPrinting(false);
    app.Console().OnEntryThreaded.Add([this](const LogEntry& entry) {
      std::lock_guard lock(_mutex);
      log.push_back(entry);
    });
    app.SetFocus(true);
    RegisterTypesOfRooms();
  }

  void Frames(int count = 1) {
    for (int i = 0; i < count; ++i) app.RunFrame();
  }
  void Seconds(double seconds) {
    for (const double end = app.Clock().RealTime() + seconds - 1e-9; app.Clock().RealTime() < end;) app.RunFrame();
  }
  // Runs frames until the task has ended and gives its result; throws its error, or a TimeoutError after `frames`.
  template <class T>
  auto Await(const Task<T>& task, int frames = 10000) {
    for (int i = 0; !task.IsCompleted(); ++i) {
      if (i == frames) throw TimeoutError("The task did not end.");
      app.RunFrame();
    }
    return task.Result();
  }
  // Whether an entry of at least this weight contains the text; Log finds entries of every kind.
  bool Logged(std::string_view text, LogKind kind = LogKind::Log) const {
    return std::any_of(log.begin(), log.end(), [&](const LogEntry& entry) {
      return (kind == LogKind::Log || entry.kind == kind) && entry.text.find(text) != std::string::npos;
    });
  }

  // The log outlives the application, which still writes to it at its end.
  std::vector<LogEntry> log;

 private:
  std::mutex _mutex;

 public:
  App app;
};

}  // namespace engine
