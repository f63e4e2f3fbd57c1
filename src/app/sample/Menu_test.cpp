/*
 * Launches the engine with a replay as its input and compares what the log says with a fixed list.
 * Launch gets two callbacks: one registers the types that the menu's template needs, the other
 * listens to the log and then creates the menu. The list takes in the text of each entry from then
 * on, so a line logged by something else would fail the test too.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "app/sample/Types.h"
#include "engine/base/App.h"
#include "engine/content/Content.h"
#include "engine/launcher/Launcher.h"
#include "ui/components/Types.h"
#include "ui/popups/Types.h"

namespace vantor {
namespace {

using Lines = std::vector<std::string>;

TEST(SampleMenuTest, AnswersAReplay) {
  Lines told;
  // Listens first, so that lines logged while the menu is being created are kept as well.
  const auto start = [&] {
    engine::App::Current().Console().OnEntry.Add([&](const engine::LogEntry& entry) { told.push_back(entry.text); });
    engine::Content::Current().Load<engine::Template>("sample/SampleMenu")->Instantiate();
  };
  const auto registerTypes = [] {
    RegisterUiComponentsTypes();
    RegisterUiPopupsTypes();
    RegisterAppSampleTypes();
  };
  // The process id keeps test processes that run at the same time out of each other's folder.
  const std::filesystem::path data =
      std::filesystem::temp_directory_path() / ("sample-menu-test-" + std::to_string(getpid()));
  // With a picture, in which the popup is open.
  std::string arguments[] = {
      "program",     "--headless", "--step",    "0.02",      "--data",
      data.string(), "--replay",   MENU_REPLAY, "--picture", "150=" + (data / "popup.png").string()};
  // The pointers lead into the strings of arguments, which must neither change nor go before
  // Launch returns.
  std::vector<char*> argv;
  for (std::string& argument : arguments) argv.push_back(argument.data());
  EXPECT_EQ(
      engine::Launch(static_cast<int>(argv.size()), argv.data(),
                     {.content = engine::Content::ProjectFolder(), .registerTypes = registerTypes, .start = start}),
      0);
  // EXPECT_EQ goes on after a failure, so the folder is removed also when Launch returns something
  // other than 0.
  std::filesystem::remove_all(data);
  EXPECT_EQ(told, (Lines{"Menu: speed 60", "Menu: speed 70", "Menu: driver Ada <b>", "Menu: next stop Pine Lake",
                         "Menu: weather 1", "Menu: wagon Greenhouse", "Menu: speed 30", "Menu: music off",
                         "Menu: boarding", "Menu: boarding", "Menu: speed 120", "Menu: departure"}));
}

}  // namespace
}  // namespace vantor
