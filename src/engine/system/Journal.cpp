#include "engine/system/Journal.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <system_error>

#include "engine/base/App.h"
#include "engine/base/Error.h"
#include "engine/base/Workers.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"

namespace engine {

namespace {

// A record is the size of what follows, its checksum, and for each file its name and text; none is kNone long.
struct Header {
  uint64_t size, checksum;
};
constexpr uint32_t kNone = ~uint32_t{};
constexpr int64_t kEnough = 256 << 10;  // for the files to follow: each of them takes two syncs more
constexpr int64_t kMostSize = 4 << 20;  // of a journal with files that can't follow

uint64_t Checksum(std::string_view bytes) {
  uint64_t sum = 0xcbf29ce484222325;
  for (const char byte : bytes) sum = (sum ^ static_cast<unsigned char>(byte)) * 0x100000001b3;
  return sum;
}

void AppendText(std::string& to, std::string_view text, bool isNone = false) {
  const uint32_t size = isNone ? kNone : static_cast<uint32_t>(text.size());
  to.append(reinterpret_cast<const char*>(&size), sizeof size);
  to += text;
}

// Nobody can look into what is there: root has restored it from a backup, or it is a link to a disk that isn't there.
// It has to be there first: a worker may be making it.
bool IsShut(const std::filesystem::path& folder) {
  std::error_code none;
  return std::filesystem::exists(std::filesystem::symlink_status(folder, none)) &&
         !std::filesystem::exists(std::filesystem::status(folder / ".", none));
}

// So that what is kept there already stays.
std::filesystem::path FreeName(std::filesystem::path name) {
  std::error_code none;
  while (std::filesystem::exists(std::filesystem::symlink_status(name, none))) name += "_";
  return name;
}

// Answers the rest, or nothing when the bytes end too soon.
bool TakeText(std::string_view& from, std::optional<std::string>& text) {
  uint32_t size = 0;
  if (from.size() < sizeof size) return false;
  std::memcpy(&size, from.data(), sizeof size);
  from.remove_prefix(sizeof size);
  text.reset();
  if (size == kNone) return true;
  if (from.size() < size) return false;
  text = from.substr(0, size);
  from.remove_prefix(size);
  return true;
}

}  // namespace

Journal& Journal::Current() { return App::Current().Static<Journal>(); }

Journal::Journal()
    : _folder(Application::Current().DataFolder()), _file(_folder / "journal"), _workers(App::Current().Workers()) {
  RemoveUnfinishedWrites(_folder);
  try {
    Load();
  } catch (const FileError& error) {
    _isUnreadable = true;
    LogError("The journal can't be read. The next write begins a new one beside it. " + error.Message());
  }
  if (!_unsettled.empty()) SettleSoon();
}

Journal::~Journal() {
  Settle();
  Close();
}

// Takes over what a killed program has left. A record that wasn't finished is none.
void Journal::Load() {
  const std::string bytes = ReadBytes(_file).value_or("");
  std::string_view rest = bytes;
  while (rest.size() > sizeof(Header)) {
    Header header;
    std::memcpy(&header, rest.data(), sizeof header);
    std::string_view content = rest.substr(sizeof header);
    if (content.size() < header.size) break;
    content = content.substr(0, header.size);
    if (Checksum(content) != header.checksum) {
      // What comes later may build on what is lost.
      LogError(fmt::format("The journal is damaged, and its last {} bytes are lost.", rest.size()));
      break;
    }
    for (std::optional<std::string> name, text; TakeText(content, name) && TakeText(content, text);) {
      const std::filesystem::path file = std::filesystem::path(name.value_or("")).lexically_normal();
      // The folder may come from elsewhere, and its journal name what isn't its own.
      const bool isInside = !file.empty() && file.is_relative() && *file.begin() != "..";
      if (isInside) _unsettled[_folder / file] = {std::move(text), ++_version};
    }
    rest.remove_prefix(sizeof header + header.size);
  }
}

std::string Journal::Record(const Changes& changes) const {
  std::string record(sizeof(Header), '\0');
  for (const auto& [file, text] : changes) {
    AppendText(record, file.lexically_relative(_folder).string());
    AppendText(record, text.value_or(""), !text);
  }
  const std::string_view content = std::string_view(record).substr(sizeof(Header));
  const Header header{content.size(), Checksum(content)};
  std::memcpy(record.data(), &header, sizeof header);
  return record;
}

void Journal::Append(const std::string& record) {
  std::string_view rest = record;
  while (!rest.empty()) {
    const ssize_t count = write(_descriptor, rest.data(), rest.size());
    if (count < 0 && errno != EINTR) break;
    if (count > 0) rest.remove_prefix(static_cast<size_t>(count));
  }
  if (rest.empty() && fdatasync(_descriptor) == 0) {
    _size += static_cast<int64_t>(record.size());
    return;
  }
  const int error = errno;
  if (ftruncate(_descriptor, _size) != 0) Close();  // or what comes next would stand behind half a record
  Fail(error);
}

void Journal::Fail(int error) const {
  throw FileError("Can't write " + _file.string() + ": " + std::generic_category().message(error));
}

void Journal::Close() {
  if (_descriptor >= 0) close(std::exchange(_descriptor, -1));
}

// Not so when the user has deleted the folder: writes would go nowhere.
bool Journal::IsInPlace() const {
  struct stat status{};
  return _descriptor >= 0 && fstat(_descriptor, &status) == 0 && status.st_nlink > 0;
}

void Journal::Write(std::vector<Change> changes) {
  const std::lock_guard lock(_mutex);
  for (auto& [file, text] : changes) _waiting[std::move(file)] = std::move(text);
  if (_waiting.empty()) return;
  if (!_shutFolder.empty()) throw FileError("Nothing is written, since nobody can look into " + _shutFolder.string());
  std::vector<Move> moves;
  try {
    for (const auto& [file, text] : _waiting) {
      if (_unreadable.contains(file)) MakeRoom(file, text.has_value(), moves);
    }
    if (!IsInPlace()) BeginAnew();
    Append(Record(_waiting));
  } catch (...) {  // a later start may be able to read them
    for (const auto& [file, kept] : moves) std::rename(kept.c_str(), file.c_str());
    throw;
  }
  for (const auto& [file, kept] : moves) {
    LogError("A file that can't be read has made room for a new one, and is kept as " + kept.string() + ".");
    _hasMadeRoom = true;
  }
  for (auto& [file, text] : _waiting) {
    _unreadable.erase(file);
    _unsettled[file] = {std::move(text), ++_version};
  }
  _waiting.clear();
  if (_size > kEnough) SettleSoon();
}

// For a file that counts as none: or a single one would keep everything else from the disk, at every start. If it can
// be read again, the next start goes on with it, and what was made without it is left out.
void Journal::MakeRoom(const std::filesystem::path& file, bool isKept, std::vector<Move>& moves) {
  const bool isBack = [&] {
    try {
      return ReadBytes(file).has_value();
    } catch (const FileError&) {
      return false;
    }
  }();
  if (isBack) throw FileError("Nothing is written over " + file.string() + ", which couldn't be read before.");
  std::error_code none;
  if (!isKept || !std::filesystem::exists(std::filesystem::symlink_status(file, none))) return;
  const std::filesystem::path kept = FreeName(_folder / "unreadable" / file.lexically_relative(_folder));
  MakePrivateFolder(kept.parent_path());
  MoveFile(file, kept);
  moves.push_back({file, kept});
}

bool Journal::IsKeeping() const {
  const std::lock_guard lock(_mutex);
  return _waiting.empty();
}

bool Journal::HasMadeRoom() const {
  const std::lock_guard lock(_mutex);
  return _hasMadeRoom;
}

void Journal::SettleSoon() {
  if (!App::Current().IsEnding() && !std::exchange(_isSettling, true)) _workers.Run([this] { Settle(); });
}

std::optional<std::string> Journal::Read(const std::filesystem::path& file) {
  const std::lock_guard lock(_mutex);
  if (const auto found = _unsettled.find(file); found != _unsettled.end()) return found->second.text;
  if (_unreadable.contains(file)) return std::nullopt;
  try {
    if (auto text = ReadText(file)) return text;
  } catch (const FileError& error) {
    _unreadable.insert(file);
    LogError("It counts as empty, and stays as it is. " + error.Message());
  }
  if (_shutFolder.empty() && IsShut(file.parent_path())) _shutFolder = file.parent_path();
  return std::nullopt;
}

bool Journal::Has(const std::filesystem::path& file) const {
  const std::lock_guard lock(_mutex);
  const auto found = _unsettled.find(file);
  std::error_code none;
  return found != _unsettled.end() ? found->second.text.has_value() : std::filesystem::is_regular_file(file, none);
}

std::vector<std::string> Journal::Names(const std::filesystem::path& folder) const {
  std::set<std::string> names;
  const std::lock_guard lock(_mutex);
  std::error_code none;
  for (const auto& entry : std::filesystem::directory_iterator(folder, none)) {
    if (entry.is_regular_file(none)) names.insert(entry.path().filename().string());
  }
  for (const auto& [file, text] : _unsettled) {
    if (file.parent_path() != folder) continue;
    text.text ? void(names.insert(file.filename().string())) : void(names.erase(file.filename().string()));
  }
  return {names.begin(), names.end()};
}

void Journal::Replace(const std::filesystem::path& file, const std::optional<std::string>& text) const {
  text ? WriteFile(file, *text, _folder / "journal") : RemoveFile(file);
}

void Journal::Settle() {
  const std::lock_guard settling(_settling);
  for (bool isDone = true; isDone;) {
    Texts texts;
    {
      const std::lock_guard lock(_mutex);
      if (_unsettled.empty()) return Empty();
      texts = _unsettled;
    }
    for (auto& [file, text] : texts) {
      try {
        Replace(file, text.text);
      } catch (...) {
        isDone = false;
        LogError("The journal keeps what can't be written yet. " + FullTextOf(std::current_exception()));
        continue;
      }
      const std::lock_guard lock(_mutex);
      const auto found = _unsettled.find(file);
      if (found != _unsettled.end() && found->second.version == text.version) _unsettled.erase(found);
    }
  }
  const std::lock_guard lock(_mutex);
  _isSettling = false;  // the next write tries again, and so does the next start
  try {
    if (_size > kMostSize) BeginAnew();
  } catch (const FileError& error) {  // the longer one is as good
    LogError("The journal can't be made shorter yet. " + error.Message());
  }
}

// Everything is where it belongs.
void Journal::Empty() {
  _isSettling = false;
  Close();
  std::error_code none;  // one that stays brings back what the files have
  if (!_isUnreadable) std::filesystem::remove(_file, none);
}

// With what the files don't have yet.
void Journal::BeginAnew() {
  Changes changes;
  for (const auto& [file, text] : _unsettled) changes[file] = text.text;
  const std::string record = Record(changes);
  const std::filesystem::path written = _file.string() + (_isUnreadable ? ".next" : "");
  WriteFile(written, record);
  if (_isUnreadable) {  // the old one, which stays until the disk has taken the new one
    std::error_code none;
    std::filesystem::rename(_file, FreeName(_file.string() + ".broken"), none);
    MoveFile(written, _file);
    _isUnreadable = false;
  }
  Close();
  _descriptor = open(_file.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
  if (_descriptor < 0) Fail(errno);
  _size = static_cast<int64_t>(record.size());
}

}  // namespace engine
