#pragma once

#include <filesystem>
#include <fstream>

#include "engine/base/Testing.h"
#include "engine/content/Testing.h"
#include "engine/system/Testing.h"

namespace vantor {

// An application with a few authored files, whose loads wait until the test lets them go.
class TestAssets : public engine::TestApp {
 public:
  TestAssets() { engine::AssetLoader::Current().SetGate(gate); }

  void Put(const std::string& name, const std::string& text) {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / name) << text;
  }
  void Mount() { engine::Content::Current().Mount(folder); }
  int UseCount(std::string_view address) const { return engine::AssetLoader::Current().UseCount(address); }
  // The texts of all entries so far, which are then forgotten.
  std::vector<std::string> TakeLog() {
    std::vector<std::string> texts;
    for (const engine::LogEntry& entry : std::exchange(log, {})) texts.push_back(entry.text);
    return texts;
  }

  const engine::TestFolder folder;
  engine::Ptr<engine::HeldLoads> gate = engine::New<engine::HeldLoads>();
};

}  // namespace vantor
