#include "engine/launcher/Launcher.h"

#include <fmt/format.h>

#include "engine/base/App.h"
#include "engine/launcher/LaunchOptions.h"

namespace engine {

int Launch(int argc, char** argv, const Program& program) {
  LaunchOptions options;
  try {
    options = LaunchOptions::Parse({argv + 1, static_cast<size_t>(argc - 1)});
  } catch (const ArgumentError& error) {
    fmt::print(stderr, "{}\n", error.Message());
    return 2;
  }
  if (options.help) {
    fmt::print("{}", LaunchOptions::Help());
    return 0;
  }
  if (!options.headless) {
    fmt::print(stderr, "There is no display. Start with --headless to run without one.\n");
    return 2;
  }

  AppOptions appOptions;
  if (options.step > 0) appOptions.clock = std::make_unique<SteppedClock>();
  appOptions.step = options.step;
  appOptions.seed = options.seed;
  App app(std::move(appOptions));
  app.On(Stage::FrameEnd, [&] {
    const FrameTime& time = app.Time();
    if (options.frames > 0 && time.frame >= options.frames) app.Quit();
    if (options.seconds > 0 && time.unscaledTime >= options.seconds) app.Quit();
  });
  program.start();
  app.SetFocus(true);
  return app.Run();
}

}  // namespace engine
