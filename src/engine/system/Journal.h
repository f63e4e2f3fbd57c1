#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace engine {

class Workers;

// Replaces files of the data folder, several in one step: whatever happens, the next start finds all of the new texts
// or none of them. A write is safe when it returns, after one sync of one file; the files themselves follow on a
// worker once the journal has grown, and at the end. So whoever reads a file that is written here reads it here, too.
// From any thread.
class Journal {
 public:
  struct Change {
    std::filesystem::path file;
    std::optional<std::string> text;  // none: the file goes
  };

  static Journal& Current();
  Journal();
  ~Journal();

  // Throws FileError when the disk takes nothing. Nothing has changed then, and the next write brings these changes
  // along, so that those that belong together stay so.
  void Write(std::vector<Change> changes);
  // As UTF-8 text. A file that can't be read is told to the log and counts as none. A write moves it into the folder
  // "unreadable". When its whole folder can't be looked into, nothing is written until the next start: the old files
  // come back together once it can.
  std::optional<std::string> Read(const std::filesystem::path& file);
  bool Has(const std::filesystem::path& file) const;
  // The names of all files in a folder.
  std::vector<std::string> Names(const std::filesystem::path& folder) const;
  // Whether everything that was written is safe.
  bool IsKeeping() const;
  // Whether a write has moved a file that can't be read.
  bool HasMadeRoom() const;
  // Returns when the files are as they were written here, as far as they can be.
  void Settle();

 private:
  struct Text {
    std::optional<std::string> text;
    uint64_t version = 0;
  };
  using Texts = std::map<std::filesystem::path, Text>;
  using Changes = std::map<std::filesystem::path, std::optional<std::string>>;

  struct Move {
    std::filesystem::path file, kept;
  };

  void Load();
  std::string Record(const Changes& changes) const;
  void Append(const std::string& record);
  void SettleSoon();
  void Replace(const std::filesystem::path& file, const std::optional<std::string>& text) const;
  void Empty();
  void BeginAnew();
  void MakeRoom(const std::filesystem::path& file, bool isKept, std::vector<Move>& moves);
  bool IsInPlace() const;
  void Close();
  [[noreturn]] void Fail(int error) const;

  const std::filesystem::path _folder, _file;
  Workers& _workers;          // who writes on one of them can't ask for them
  std::mutex _settling;       // held while the files follow; taken before the other one
  mutable std::mutex _mutex;  // of all below
  int _descriptor = -1;       // none: the next write begins the journal anew
  int64_t _size = 0;
  Changes _waiting;  // for a disk that takes them
  Texts _unsettled;
  uint64_t _version = 0;
  bool _isSettling = false;
  bool _isUnreadable = false;  // the old journal, until a write takes its place
  std::set<std::filesystem::path> _unreadable;
  std::filesystem::path _shutFolder;  // none: all can be looked into
  bool _hasMadeRoom = false;
};

}  // namespace engine
