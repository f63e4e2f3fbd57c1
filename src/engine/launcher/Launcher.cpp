#include "engine/launcher/Launcher.h"

#include <fmt/format.h>
#include <signal.h>

#include <atomic>
#include <optional>

#include "engine/base/App.h"
#include "engine/input/Input.h"
#include "engine/launcher/LaunchOptions.h"
#include "engine/launcher/Replay.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"

namespace engine {

namespace {

std::atomic<bool> askedToEnd{false};  // by a signal, which can't know the application

void ListenToSignals() {
  askedToEnd = false;
  struct sigaction action{};
  action.sa_handler = [](int) { askedToEnd = true; };
  action.sa_flags = SA_RESETHAND | SA_RESTART;  // asked again, it ends at once
  sigaction(SIGINT, &action, nullptr);
  sigaction(SIGTERM, &action, nullptr);
}

// One run of the program. It outlives the application, whose end can still log.
class Run {
 public:
  explicit Run(LaunchOptions options) : _options(std::move(options)) {
    if (_options.replay.empty()) return;
    const std::optional<std::string> text = ReadText(_options.replay);
    if (!text) throw FileError("There is no file " + _options.replay.string() + ".");
    _replay.emplace(_options.replay.string(), *text);
  }

  int Start(const Program& program) {
    const int exitCode = RunApplication(program);
    if (const auto failure = _replay ? _replay->Failure() : std::nullopt) {
      fmt::print(stderr, "{}\n", *failure);
      return 1;
    }
    if (_exceptions > 0) {
      fmt::print(stderr, "{} exceptions reached the log that should not have come.\n", _exceptions.load());
      return 1;
    }
    return exitCode;
  }

 private:
  int RunApplication(const Program& program) {
    if (!_options.headless) throw NotSupportedError("There is no display. Start with --headless to run without one.");
    if (!_options.pictures.empty()) throw NotSupportedError("Pictures can't be saved yet.");
    AppOptions appOptions;
    if (_options.step > 0) appOptions.clock = std::make_unique<SteppedClock>();
    appOptions.step = _options.step;
    appOptions.seed = _options.seed;
    App app(std::move(appOptions));
    app.Console().OnEntryThreaded.Add([this](const LogEntry& entry) {
      const bool accepted = _replay ? _replay->Accept(entry) : entry.kind != LogKind::Exception;
      if (!accepted) ++_exceptions;
    });
    Application& application = Application::Current();
    application.SetDataFolder(_options.data.empty() ? Application::UserDataFolder() : _options.data);
    application.SetOpensLinks(!_options.headless);
    if (_options.seed != 0) Device::Current().UniqueId(_options.seed);

    app.On(Stage::Input, [this, &app] {
      if (askedToEnd) app.Quit();
      if (_replay) _replay->Update();
    });
    Input::Current();
    app.On(Stage::FrameEnd, [this, &app] {
      const FrameTime& time = app.Time();
      if ((_options.frames > 0 && time.frame >= _options.frames) ||
          (_options.seconds > 0 && time.unscaledTime >= _options.seconds) || (_replay && _replay->IsDone())) {
        app.Quit();
      }
    });
    try {
      program.start();
    } catch (...) {
      LogCallbackError();
      return 1;
    }
    app.SetFocus(true);
    return app.Run();
  }

  LaunchOptions _options;
  std::optional<Replay> _replay;
  std::atomic<int> _exceptions{0};
};

}  // namespace

int Launch(int argc, char** argv, const Program& program) {
  try {
    const auto options = LaunchOptions::Parse({argv + 1, static_cast<size_t>(argc - 1)});
    if (options.help) {
      fmt::print("{}", LaunchOptions::Help());
      return 0;
    }
    ListenToSignals();
    return Run(options).Start(program);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 2;
  }
}

}  // namespace engine
