/*
 * Runs Launch in the test's own process, headless and with its data in a test folder, and judges
 * it by the exit code, stderr and what the start callbacks record. Run builds the command line,
 * and Replay adds a script to it. Start is called when the App exists, so it can hook into stages,
 * input and the screen reader. Where time matters, steps of 0.1 s tie it to frames: frame 4 is at
 * 0.4 s.
 */
#include "engine/launcher/Launcher.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>

#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/picture/Bitmap.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

class LauncherTest : public testing::Test {
 protected:
  int Run(std::vector<std::string> arguments, std::function<void()> start = [] {}) {
    arguments.insert(arguments.begin(), {"program", "--headless", "--data", (folder / "data").string()});
    // argv points into the strings, so arguments must not change from here until Launch returns.
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    testing::internal::CaptureStderr();
    const Program program{.content = folder, .registerTypes = [] {}, .start = std::move(start)};
    const int exitCode = Launch(static_cast<int>(argv.size()), argv.data(), program);
    output = testing::internal::GetCapturedStderr();
    return exitCode;
  }
  // With steps of 0.1 s.
  int Replay(std::string_view text, std::function<void()> start = [] {}) {
    // The 100 frames limit a replay to 10 s, so one that waits in vain ends and reports its step.
    WriteFile(folder / "replay", text);
    return Run({"--step", "0.1", "--frames", "100", "--replay", (folder / "replay").string()}, std::move(start));
  }

  const TestFolder folder;
  std::string output;
};

TEST_F(LauncherTest, EndsAfterFramesOrSeconds) {
  int frames = 0;
  const auto count = [&] { App::Current().On(Stage::Updates, [&] { ++frames; }); };
  EXPECT_EQ(Run({"--step", "0.1", "--frames", "7"}, count), 0);
  EXPECT_EQ(std::exchange(frames, 0), 7);
  EXPECT_EQ(Run({"--step", "0.1", "--seconds", "2"}, count), 0);
  EXPECT_EQ(frames, 20);
}

TEST_F(LauncherTest, RefusesWrongOptionsInOneLine) {
  const std::vector<std::string> cases[] = {
      {"--frame", "3"},     {"--frames", "0"},   {"--frames", "3x"},  {"--frames"},          {"--seconds", "-1"},
      {"--step", "nan"},    {"--picture", "a"},  {"--seed", "0"},     {"--replay", "/none"}, {"--picture", "=a"},
      {"--screen", "1080"}, {"--screen", "0x9"}, {"--insets", "-1,2"}};
  for (const auto& arguments : cases) {
    EXPECT_EQ(Run(arguments), 2) << arguments.front();
    // Launch prints the error's message and one line break, so a single one shows that nothing
    // else was written.
    EXPECT_EQ(std::count(output.begin(), output.end(), '\n'), 1) << output;
  }
}

TEST_F(LauncherTest, SavesPictures) {
  const std::filesystem::path file = folder / "picture.png";
  const auto start = [] {
    Device::Current().screen.SetSize(30, 40);
    auto& camera = SceneObject::Create("Eye")->Add<Camera>();
    camera.SetClearFlags(CameraClear::Color);
    // White in frame 3 alone, so a neighbouring frame would give black. The picture is asked for
    // at the input stage, before this handler, and still has to show its colour.
    App::Current().On(Stage::Updates, [&] { camera.SetBackgroundColor(Time().frame == 3 ? kWhite : kBlack); });
  };
  EXPECT_EQ(Run({"--frames", "4", "--picture", "3=" + file.string()}, start), 0);
  const Bitmap picture = LoadPng(file);
  EXPECT_EQ(picture.width, 30);
  EXPECT_EQ(picture.pixels, std::vector<uint8_t>(30 * 40 * 4, 255));

  EXPECT_EQ(Run({"--frames", "2", "--picture", "3=" + file.string()}, start), 1);
  // The path fails when the picture is saved, within the run, so this gives 1, whereas an unusable
  // sound file gives 2.
  EXPECT_EQ(Run({"--frames", "4", "--picture", "3=/no/folder/a.png"}, start), 1);
}

TEST_F(LauncherTest, RecordsTheSound) {
  const std::filesystem::path file = folder / "mix.wav";
  EXPECT_EQ(Run({"--step", "0.1", "--frames", "20", "--sound", file.string()}), 0);
  // 20 frames of 0.1 s are the 2 s here, 384000 bytes in all; the margin leaves room for the
  // file's header.
  EXPECT_NEAR(static_cast<double>(std::filesystem::file_size(file)), 2 * 48000 * 4, 100);
  EXPECT_EQ(Run({"--frames", "2", "--sound", "/no/folder/a.wav"}), 2);
}

TEST_F(LauncherTest, OpensOneScene) {
  WriteFile(folder / "project.json", R"({"scenes": ["First", "Second"]})");
  WriteFile(folder / "First.scene.json", "{}");
  WriteFile(folder / "Second.scene.json", R"({"objects": [{"name": "Here"}]})");
  const auto fail = [] { FAIL() << "The program has no start of its own then."; };
  EXPECT_EQ(Run({"--step", "0.1", "--frames", "5", "--scene", "Second"}, fail), 0);
  // "Third" is not in the project's list. Failing to load it is a failure of the run, so 1 rather
  // than 2.
  EXPECT_EQ(Run({"--step", "0.1", "--frames", "5", "--scene", "Third"}, fail), 1);
}

TEST_F(LauncherTest, IsThePhoneThatItIsToldToBe) {
  Screen screen;
  EXPECT_EQ(
      Run({"--frames", "1", "--screen", "720x1280", "--insets", "60,30"}, [&] { screen = Device::Current().screen; }),
      0);
  EXPECT_EQ(screen.width, 720);
  EXPECT_EQ(screen.safeArea, (Rect{0, 30, 720, 1190}));
}

TEST_F(LauncherTest, SignalsQuitNormally) {
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
    std::string events;
    // Without --frames, the signal has to end the run. It sets the flag, and the next BeginFrame
    // quits. The handler serves one signal, so each turn relies on Launch installing it again.
    EXPECT_EQ(Run({},
                  [&] {
                    App& app = App::Current();
                    app.FocusChanged.Add([&](bool focus) { events += focus ? "focus " : "no focus "; });
                    app.Quitting.Add([&] { events += "quit"; });
                    app.Post([signal] { raise(signal); });
                  }),
              0);
    EXPECT_EQ(events, "focus no focus quit") << strsignal(signal);
  }
}

TEST_F(LauncherTest, ExceptionsFailTheRunUnlessTheReplayExpectsThem) {
  const auto fail = [] { App::Current().Post([] { throw InvalidOperationError("No connection."); }); };
  EXPECT_EQ(Run({"--frames", "3"}, fail), 1);
  // The exception is accepted although its line comes second, as expect-exception holds from the
  // start. Its text stays in the log, where the step at 1 s finds it.
  EXPECT_EQ(Replay("1 expect log connection\n expect-exception \"No connection\"", fail), 0);
  EXPECT_EQ(Replay("expect-exception \"Something else\"", fail), 1);
  EXPECT_EQ(Replay("expect-exception \"No connection\""), 1);
  EXPECT_NE(output.find("replay:1: "), std::string::npos);
  EXPECT_EQ(Run({"--frames", "3"}, [] { throw FormatError("wrong from the start"); }), 1);
}

TEST_F(LauncherTest, ReplayTouchesAndTypes) {
  std::string events;
  const auto start = [&] {
    ScreenReader::Current().findElement = [](std::string_view name) {
      // It shows up after a second.
      return name == "Play \"now\"" && Time().unscaledTime > 1 ? std::optional(Vector2{30, 40}) : std::nullopt;
    };
    App::Current().FocusChanged.Add([&](bool focus) { events += focus ? "focus; " : "no focus; "; });
    Input::Current().Updated.Add([&] {
      const Input& input = Input::Current();
      const Pointer& pointer = input.CurrentPointer();
      const auto frame = Time().frame;
      if (pointer.phase == PointerPhase::Began)
        events += fmt::format("{}: down {} {}; ", frame, pointer.position.x, pointer.position.y);
      if (pointer.phase == PointerPhase::Moved)
        events += fmt::format("{}: at {} {}; ", frame, pointer.position.x, pointer.position.y);
      if (pointer.phase == PointerPhase::Ended)
        events += fmt::format("{}: up {} {}; ", frame, pointer.position.x, pointer.position.y);
      if (input.WasPressed(Key::Escape)) events += fmt::format("{}: escape; ", frame);
      if (!input.TypedText().empty()) events += fmt::format("{}: {}; ", frame, input.TypedText());
    });
  };
  // 0.35 s is reached in frame 4, and the finger goes up a frame later. An acting step takes up
  // its frame, so the text follows the key in frame 9. The tap on Play is tried from frame 10, and
  // the element shows up in frame 11. Its release at 1.2 s and the pause of 0.2 s give frame 14,
  // and the swipe is halfway, at 200, in frame 15.
  EXPECT_EQ(Replay("# A comment\n"
                   "\n"
                   "0.35 tap 10 20   # another\n"
                   "@8 key escape\r\n"
                   "type \"#1 a\"\n"
                   "tap \"Play \\\"now\\\"\" within 2\n"
                   "+0.2 swipe 0 100 0 300 0.2\n"
                   "focus lost\n",
                   start),
            0)
      << output;
  EXPECT_EQ(events,
            "focus; 4: down 10 20; 5: up 10 20; 8: escape; 9: #1 a; 11: down 30 40; 12: up 30 40; "
            "14: down 0 100; 15: at 0 200; 16: up 0 300; no focus; ");
}

TEST_F(LauncherTest, ReplayHasHabits) {
  std::vector<int> taps;
  const auto start = [&] {
    ScreenReader::Current().findElement = [](std::string_view name) {
      return name == "Go on" && Time().frame > 10 ? std::optional<Vector2>({10, 20}) : std::nullopt;
    };
    App::Current().On(Stage::Updates, [&] {
      if (!Input::Current().Pointers().empty() && Input::Current().Pointers()[0].phase == PointerPhase::Began) {
        taps.push_back(Time().frame);
      }
    });
  };
  EXPECT_EQ(Replay("always tap \"Go on\"\n +3 key escape", start), 0) << output;
  // The habit is set in frame 1 and finds its element in frame 11. It is due again 1 s later, in
  // frame 21. The key waits 3 s from 0.1 s, to frame 31, and ends the replay before a third tap.
  EXPECT_EQ(taps, (std::vector{11, 21})) << "Habits don't hold up the steps.";
}

TEST_F(LauncherTest, ReplayExpects) {
  const auto start = [] {
    App::Current().On(Stage::Updates, [] { LogInfo("frame " + std::to_string(Time().frame) + "."); });
    ScreenReader::Current().showsText = [](std::string_view text) { return text == "Loading" && Time().frame < 20; };
  };
  // Entries are logged in the updates, after the replay has looked, so that of frame 5 is found in
  // frame 6. Looking doesn't use up the frame, so the next step is first tried there too and
  // succeeds in frame 8. The full stop keeps "frame 5." from matching "frame 50.".
  EXPECT_EQ(Replay("expect log \"frame 5.\" within 3\n expect log \"frame 7.\" within 1\n"
                   "expect text Loading\n expect no text Loading within 3\n expect no element Play",
                   start),
            0)
      << output;
  const std::pair<const char*, const char*> failures[] = {
      {"expect text Menu within 2", "replay:1: "},
      {"2 expect log \"frame 9.\"\n expect log \"frame 7.\"", "replay:2: "},  // it came before
      {"tap Play", "replay:1: "},
      {"30 tap 1 1", "replay:1: "},  // the run ends before
      {"tap", "replay:1: "},
      {"always key escape", "replay:1: "},
      {"\nclick 1 1", "replay:2: "},
      {"tap 1 1 1", "replay:1: "},
      {"expect text \"Menu", "replay:1: "},
  };
  for (const auto& [text, message] : failures) {
    // Some of these fail while the file is read, which gives 2, others during the run, which gives
    // 1. Both name the line in the same form.
    EXPECT_NE(Replay(text, start), 0) << text;
    EXPECT_NE(output.find(message), std::string::npos) << text << "\n" << output;
  }
}

}  // namespace
}  // namespace engine
