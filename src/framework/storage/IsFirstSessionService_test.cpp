/*
 * Checks the detection over several starts that share one data folder. Start makes a new app each
 * time, writes the config asset, serves the cache before the service that depends on it, and saves
 * the cache last, so that the next start reads what this one left.
 */
#include "framework/storage/IsFirstSessionService.h"

#include <gtest/gtest.h>

#include <fstream>

#include "core/services/ServicesManagerEvents.h"
#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

class IsFirstSessionServiceTest : public testing::Test {
 protected:
  // Starts the game over the same data, and answers whether it took it for the first time.
  bool Start(const std::string& fields, bool finishes = true) {
    engine::TestApp test;
    engine::Application::Current().SetDataFolder(folder / "data");
    std::filesystem::create_directories(folder / "ZelkorServices/Core");
    // The fields follow the type directly, so a text that isn't empty has to begin with a comma.
    std::ofstream(folder / "ZelkorServices/Core/IsFirstSession.asset.json")
        << R"({"type": "Zelkor.IsFirstSessionConfig")" << fields << "}";
    engine::Content::Current().Mount(folder);
    const auto store = Serve<DataCacheLocal>(test);
    const auto service = Serve<IsFirstSessionService>(test);
    const bool detected = service->Detected();
    if (finishes) ServicesManagerEvents::InvokeOnServicesInitialized();
    // The flag may just have been written, but the answer for the running session must stay.
    EXPECT_EQ(service->Detected(), detected);
    store->Save();
    return detected;
  }

  const engine::TestFolder folder;
};

TEST_F(IsFirstSessionServiceTest, TheFirstSessionPassesWithTheFirstWholeStart) {
  // The first start doesn't raise the event and leaves no flag, the second writes it, and the
  // third finds it.
  EXPECT_TRUE(Start("", false));
  EXPECT_TRUE(Start(""));
  EXPECT_FALSE(Start(""));
}

TEST_F(IsFirstSessionServiceTest, SettingsCanLeaveItToOthers) {
  const std::string manual = R"(, "markFirstSessionPassAutomatically": false)";
  EXPECT_TRUE(Start(manual));
  EXPECT_TRUE(Start(manual));
  const std::string keys = R"(, "customDetectionKeys": ["Player.Name"])";
  // Player.Name was never stored. With custom keys no handler is added, so the default flag stays
  // missing too.
  EXPECT_TRUE(Start(keys));
  EXPECT_TRUE(Start(""));  // it has not been marked by the start before
}

}  // namespace
}  // namespace vantor
