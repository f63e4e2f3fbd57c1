#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/values/OrderedMap.h"
#include "engine/base/Event.h"

namespace vantor {

// Texts by key, one file for each. A change is in memory at once and reaches the disk half a second after the last one,
// those of a burst in one step. Keys that differ only in characters that names of files can't have share one file, and
// an empty file counts as none.
class FileStorage : public engine::Shared {
 public:
  // Goes on with what the one before it couldn't write.
  FileStorage();
  // Ends listening to focus and quit. What waits is written all the same.
  void Dispose();

  std::string GetString(std::string_view key, std::string other = {});
  void SetString(std::string_view key, std::string text);
  bool HasKey(std::string_view key) const;
  void DeleteKey(std::string_view key);
  void DeleteAll();
  // Writes what waits, and the preferences with it, before it returns: all of it in one step. What fails is logged and
  // tried again later.
  void Flush();
  // While it is held nothing is written, see SavedTogether.
  static void SetHeld(bool isHeld);
  // Adds the texts of all files, by their names.
  std::map<std::string, std::string> GetAllData(std::map<std::string, std::string> data = {});

  // --- the files themselves, also without an instance ---

  static const std::filesystem::path& StoragePath();
  static std::vector<std::string> GetKeys();  // the names of the files, those included that are about to come
  static std::string GetStringStatic(std::string_view key, std::string other = {});  // what is safe on the disk
  static void SetStringStatic(std::string_view key, std::string_view text);
  static void DeleteKeyStatic(std::string_view key);
  static void DeleteAllStatic();

 private:
  class Folder;
  void FocusChanged(bool) { Flush(); }

  OrderedMap<std::string, std::string> _memoryCache;  // by file name
  engine::Subscription _focusChanged, _quitting;
};

}  // namespace vantor
