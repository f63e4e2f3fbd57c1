#pragma once

#include <string_view>

#include "engine/content/DataAsset.h"

namespace vantor {

// Settings assets, by folder and name; an empty folder is the top of the content.
class ConfigGetter {
 public:
  // None, after a word to the log, when there is no such asset.
  template <class T>
  static engine::Ptr<T> GetConfigOrCreateInEditor(std::string_view folderPath, std::string_view fileName) {
    auto config = engine::As<T>(Find(folderPath, fileName));
    if (!config) TellMissing(folderPath, fileName);
    return config;
  }

 private:
  static engine::Ptr<engine::DataAsset> Find(std::string_view folderPath, std::string_view fileName);
  static void TellMissing(std::string_view folderPath, std::string_view fileName);
};

}  // namespace vantor
