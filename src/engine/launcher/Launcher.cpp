/*
 * Runs a program once, from its command line to an exit code. Launch parses the options and hands
 * them to a Run, which reads the replay, builds the App, hooks itself into the stages of a frame
 * and starts the program or a single scene. At the input stage BeginFrame passes on signals, the
 * replay and pictures that are due, and at the frame's end EndFrame checks the limits. What goes
 * wrong meanwhile is kept in Run's fields, which Start reads when the App is gone.
 */
#include "engine/launcher/Launcher.h"

#include <fmt/format.h>
#include <signal.h>

#include <atomic>
#include <optional>

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Task.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/input/Input.h"
#include "engine/launcher/LaunchOptions.h"
#include "engine/launcher/Replay.h"
#include "engine/launcher/StageTimes.h"
#include "engine/picture/Bitmap.h"
#include "engine/picture/Rendering.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Window.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/SoundRecorder.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"

namespace engine {

namespace {

std::atomic<bool> askedToEnd{false};  // by a signal, which can't know the application

void ListenToSignals() {
  // A process can launch more than once, as the tests do, and a flag left from the last run would
  // end this one in its first frame.
  askedToEnd = false;
  struct sigaction action{};
  action.sa_handler = [](int) { askedToEnd = true; };
  action.sa_flags = SA_RESETHAND | SA_RESTART;  // asked again, it ends at once
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaction(signal, &action, nullptr);
}

// The file is taken by value because the coroutine waits for the picture while its caller goes on,
// and BeginFrame erases the entry that holds the path.
Task<> SavePicture(std::filesystem::path file) { SavePng(file, co_await Rendering::Current().TakePicture()); }

// One run of the program. It outlives the application, whose end can still log.
class Run {
 public:
  explicit Run(LaunchOptions options) : _options(std::move(options)) {
    if (_options.replay.empty()) return;
    // Read before there is an App, so a missing file or a malformed line throws to Launch and ends
    // with 2.
    const std::optional<std::string> text = ReadText(_options.replay);
    if (!text) throw FileError("There is no file " + _options.replay.string() + ".");
    _replay.emplace(_options.replay.string(), *text);
    _replay->savePicture = [](const std::filesystem::path& file) { SavePicture(file).Forget(); };
  }

  int Start(const Program& program) {
    const int exitCode = RunApplication(program);
    std::vector<std::string> failures;
    if (const auto failure = _replay ? _replay->Failure() : std::nullopt) failures.push_back(*failure);
    if (_exceptions > 0) failures.push_back(fmt::format("Exceptions that nobody expected: {}.", _exceptions.load()));
    // BeginFrame erases a picture when its frame comes, so those left were not reached: --frames 2
    // with a picture of frame 3 ends with 1.
    for (const auto& picture : _options.pictures) {
      failures.push_back(fmt::format("The run ended before frame {}, whose picture was asked for.", picture.frame));
    }
    if (_times) fmt::print("{}", _times->ToText());
    for (const std::string& failure : failures) fmt::print(stderr, "{}\n", failure);
    return failures.empty() ? exitCode : 1;
  }

 private:
  int RunApplication(const Program& program) {
    AppOptions appOptions;
    if (_options.step > 0) appOptions.clock = std::make_unique<SteppedClock>();
    appOptions.step = _options.step;
    appOptions.seed = _options.seed;
    App app(std::move(appOptions));
    // Entries can come from other threads, hence the atomic count here and the lock in Accept.
    // Without a replay each exception counts.
    app.Console().OnEntryThreaded.Add([this](const LogEntry& entry) {
      const bool accepted = _replay ? _replay->Accept(entry) : entry.kind != LogKind::Exception;
      if (!accepted) ++_exceptions;
    });
    Application& application = Application::Current();
    application.SetDataFolder(DataFolder());
    application.SetOpensLinks(!_options.headless);
    Device::Current().idSeed = _options.seed;
    SetUpScreen();

    if (_options.times) {
      _times.emplace();
      Rendering::Current().SetDrawsAlways(true);
      app.StageEnded = [this](Stage stage) { _times->End(stage); };
    }
    app.On(Stage::Input, [this] { BeginFrame(); });
    if (!_options.headless) {
      OpenWindow();
      if (_options.sound.empty()) AudioDevice::Current().OpenCard();
    } else if (_options.pictures.empty() && !(_replay && _replay->TakesPictures())) {
      Rendering::Current().SetDrawsForFeatures(false);
    }
    // A failure here, as in OpenWindow, happens outside the try below, so a sound file that can't
    // be opened ends with 2 instead of 1.
    if (!_options.sound.empty()) _recorder.emplace(_options.sound);
    Input::Current();  // after all that reports to it in the same stage
    app.On(Stage::FrameEnd, [this] { EndFrame(); });

    try {
      RegisterEngineTypes();
      program.registerTypes();
      Content::Current().Mount(program.content);
      if (Window::Current().IsOpen() && !program.icon.empty()) {
        Window::Current().SetIcon(*Content::Current().Load<Sprite>(program.icon));
      }
      SceneWorld::Current().SetSource(New<ContentScenes>());
      if (_options.scene.empty()) {
        program.start();
      } else {
        if (program.prepareScene) program.prepareScene();
        SceneWorld::Current().Load(_options.scene)->Done().Forget();
      }
    } catch (...) {
      LogCallbackError();
      return 1;
    }
    // Comes after the program's start, so that what start adds to FocusChanged hears of the first
    // focus.
    app.SetFocus(true);
    return app.Run();
  }

  // A scene alone changes what it likes, such as the chapter, and leaves the player's own game as it is.
  std::filesystem::path DataFolder() const {
    if (!_options.data.empty()) return _options.data;
    std::filesystem::path folder = Application::UserDataFolder();
    // += appends to the last name without a separator, so a folder "game" gives way to its
    // neighbour "game-scenes".
    return _options.scene.empty() ? folder : folder += "-scenes";
  }

  void SetUpScreen() const {
    Screen& screen = Device::Current().screen;
    const auto [width, height] = _options.screen;
    if (width > 0) screen.SetSize(width, height);
    const auto [top, bottom] = _options.insets;
    // y counts from the lower edge: with a whole screen of 720x1280 and insets of 60 and 30, the
    // safe area begins at 30 and is 1280 - 90 = 1190 high.
    screen.safeArea.y += static_cast<float>(bottom);
    screen.safeArea.height -= static_cast<float>(top + bottom);
  }

  static void OpenWindow() {
    try {
      Window::Current().Open(std::string(Application::ProductName()));
    } catch (const NotSupportedError& error) {
      throw NotSupportedError(error.Message() + ". Start with --headless to run without a display.");
    }
  }

  void BeginFrame() {
    if (_times) _times->Begin();
    if (askedToEnd) App::Current().Quit();
    if (_replay) _replay->Update();
    std::erase_if(_options.pictures, [](const LaunchOptions::Picture& picture) {
      if (picture.frame != Time().frame) return false;
      SavePicture(picture.file).Forget();
      return true;
    });
  }

  void EndFrame() {
    const FrameTime& time = Time();
    // Any one of the limits is enough. A failed replay counts as done, so it ends the run too.
    if ((_options.frames > 0 && time.frame >= _options.frames) ||
        (_options.seconds > 0 && time.unscaledTime >= _options.seconds) || (_replay && _replay->IsDone())) {
      App::Current().Quit();
    }
  }

  LaunchOptions _options;
  std::optional<Replay> _replay;
  std::optional<SoundRecorder> _recorder;
  std::optional<StageTimes> _times;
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
