/*
 * Writes asset files into a temporary folder and checks which of them a settings singleton takes,
 * or that it falls back to the defaults of its class.
 */
#include "framework/startup/ScriptableObjectSingleton.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Testing.h"
#include "engine/types/Describe.h"

namespace vantor {

class Toolbox : public ScriptableObjectSingleton<Toolbox> {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<Toolbox>("Test.Toolbox").Base<engine::DataAsset>().Field("tools", &Toolbox::tools);
  }
  void OnInit() override { ++inits; }
  int tools = 1, inits = 0;
};

namespace {

TEST(ScriptableObjectSingletonTest, FindsItsAssetOrTakesTheDefaults) {
  struct Case {
    std::vector<std::string> files;
    int tools;
  };
  // The process id keeps test processes that run side by side apart.
  const auto folder = std::filesystem::temp_directory_path() / ("singleton" + std::to_string(::getpid()));
  for (const Case& c : {Case{{}, 1}, {{"ShellData/Toolbox"}, 17}, {{"ShellData/Toolbox", "Toolbox"}, 7}}) {
    // The App holds the instance, so a new App for each case forces a new search.
    engine::TestApp test;
    engine::TypeRegistry::Current().Add<Toolbox>();
    std::filesystem::create_directories(folder / "ShellData");
    for (const std::string& file : c.files) {
      // The value of tools is the length of the file's name, which tells the files apart: 17 for
      // ShellData/Toolbox, 7 for Toolbox.
      std::ofstream(folder / (file + ".asset.json")) << R"({"type": "Test.Toolbox", "tools": )" << file.size() << "}";
    }
    engine::Content::Current().Mount(folder);
    EXPECT_EQ(Toolbox::Instance()->tools, c.tools);
    // The second access must not prepare the instance again.
    EXPECT_EQ(Toolbox::Instance()->inits, 1);
    EXPECT_TRUE(test.log.empty());
    std::filesystem::remove_all(folder);
  }
}

}  // namespace
}  // namespace vantor
