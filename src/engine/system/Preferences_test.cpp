/*
 * Checks that values survive a restart, that both ways of saving reach the disk, and that an
 * unreadable file is copied aside. Each Run makes a new application over the fixture's folder, so
 * values pass from one Run to the next only through the file.
 */
#include "engine/system/Preferences.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "engine/base/Testing.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/system/Testing.h"

namespace engine {
namespace {

class PreferencesTest : public testing::Test {
 protected:
  // Runs an application over the same data folder.
  void Run(const std::function<void(Preferences&, TestApp&)>& work) {
    TestApp test;
    // Must come before Preferences::Current(), whose constructor takes the path from the data
    // folder and loads at once.
    Application::Current().SetDataFolder(folder);
    work(Preferences::Current(), test);
  }

  // Outlives the single runs, but each test has its own, as every test gets a new fixture.
  const TestFolder folder;
};

TEST_F(PreferencesTest, ValuesLastFromOneStartToTheNext) {
  Run([](Preferences& preferences, TestApp&) {
    // The lowest 32-bit integer, at the very edge of what Load accepts.
    preferences.SetInt("number", -2147483647 - 1);
    preferences.SetFloat("volume", 0.1f);
    // Quotes, a backslash, control characters and a letter beyond ASCII must come through the JSON
    // unchanged, in the key as in the value.
    preferences.SetString("text \"\n", "a\\b\t\u00FC\x01");
    preferences.SetInt("kind", 3);
    preferences.SetString("kind", "now a text");
    preferences.SetInt("gone", 1);
    preferences.DeleteKey("gone");
  });
  Run([](Preferences& preferences, TestApp&) {
    EXPECT_EQ(preferences.GetInt("number"), -2147483647 - 1);
    EXPECT_EQ(preferences.GetFloat("volume"), 0.1f);
    EXPECT_EQ(preferences.GetString("text \"\n"), "a\\b\t\u00FC\x01");
    EXPECT_EQ(preferences.GetString("kind"), "now a text");
    EXPECT_EQ(preferences.GetInt("kind", 7), 7);
    EXPECT_EQ(preferences.GetString("number", "other"), "other");
    EXPECT_FALSE(preferences.HasKey("gone"));
    preferences.DeleteAll();
  });
  Run([](Preferences& preferences, TestApp&) { EXPECT_FALSE(preferences.HasKey("number")); });
}

TEST_F(PreferencesTest, ReachTheDiskAfterTheFrameOrAtOnce) {
  Run([this](Preferences& preferences, TestApp& test) {
    const auto onDisk = [&](std::string_view text) {
      return Journal::Current().Read(folder / "preferences.json").value_or("").find(text) != std::string::npos;
    };
    preferences.SetInt("a", 11);
    EXPECT_FALSE(onDisk("11"));
    preferences.Save();
    EXPECT_TRUE(onDisk("11"));
    preferences.SetInt("a", 22);
    test.Frames();
    // A worker writes at its own pace, so this looks again every 5 ms, up to 1000 times, before
    // the test fails.
    for (int i = 0; i < 1000 && !onDisk("22"); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    EXPECT_TRUE(onDisk("22"));
  });
}

TEST_F(PreferencesTest, BrokenFileIsKeptAside) {
  MakePrivateFolder(folder);
  // The closing braces are missing, so the text can't be parsed.
  WriteFile(folder / "preferences.json", "{\"integers\": {\"a\": 1");
  Run([](Preferences& preferences, TestApp& test) {
    EXPECT_FALSE(preferences.HasKey("a"));
    EXPECT_TRUE(test.Logged("preferences", LogKind::Error));
    preferences.SetInt("b", 2);
  });
  EXPECT_EQ(ReadBytes(folder / "preferences.json.broken"), "{\"integers\": {\"a\": 1");
  // With the broken text kept aside, new values are stored under the usual name again.
  Run([](Preferences& preferences, TestApp&) { EXPECT_EQ(preferences.GetInt("b"), 2); });
}

}  // namespace
}  // namespace engine
