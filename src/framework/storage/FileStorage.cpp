#include "framework/storage/FileStorage.h"

#include <algorithm>
#include <mutex>

#include "core/log/ZelLog.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/base/Workers.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"

namespace vantor {

namespace {

constexpr double kDelay = 0.5;       // seconds from the last change to the write
constexpr double kLongestDelay = 5;  // from the first one, so that a change in each frame doesn't put it off for ever

constexpr std::string_view ILLEGAL_CHARACTERS = "/:*?\"<>|";

std::string SanitizeKey(std::string_view key) {
  std::string name(key);
  for (char& c : name) {
    if (ILLEGAL_CHARACTERS.find(c) != ILLEGAL_CHARACTERS.npos) c = '_';
  }
  if (name.empty() || name == "." || name == "..") name += '_';  // the others are folders
  return name;
}

double Now() { return engine::App::Current().Clock().RealTime(); }

}  // namespace

// The folder and the texts that wait to be written into it. There is one for each application, so that stores that
// follow one another never write over each other.
class FileStorage::Folder {
 public:
  static Folder& Current() { return engine::App::Current().Static<Folder>(); }
  ~Folder() { Flush(); }

  const std::filesystem::path path = engine::Application::Current().DataFolder() / "DataCacheLocal";

  void WriteSoon(const std::string& name, std::string text) {
    _lastChange = Now();
    {
      std::lock_guard lock(_mutex);
      if (_waiting.empty()) _firstChange = _lastChange;
      _waiting.insert_or_assign(name, std::move(text));
    }
    if (!std::exchange(_isWriterRunning, true)) RunWriter(this).Forget();
  }

  OrderedMap<std::string, std::string> Waiting() const {
    std::lock_guard lock(_mutex);
    return _waiting;
  }

  // From any thread. False when something couldn't be written; it waits on.
  bool Flush() {
    std::lock_guard files(_files);
    OrderedMap<std::string, std::string> texts;
    {
      std::lock_guard lock(_mutex);
      texts.swap(_waiting);
    }
    bool isDone = true;
    for (auto& [name, text] : texts) {
      if (Save(name, text)) continue;
      isDone = false;
      std::lock_guard lock(_mutex);
      _waiting.try_emplace(name, std::move(text));  // unless a newer text came meanwhile
    }
    return isDone;
  }

  void SaveNow(const std::string& name, std::string_view text) {
    std::lock_guard files(_files);
    if (Save(name, text)) Forget(name);
  }

  void Delete(const std::string& name) {
    std::lock_guard files(_files);
    Forget(name);
    std::filesystem::remove(path / name);
  }
  void DeleteAll() {
    std::lock_guard files(_files);
    {
      std::lock_guard lock(_mutex);
      _waiting.clear();
    }
    for (const std::string& name : GetKeys()) std::filesystem::remove(path / name);
  }

 private:
  static engine::Task<> RunWriter(Folder* self) {
    while (self->IsAnyWaiting()) {
      const double due = std::min(self->_lastChange + kDelay, self->_firstChange + kLongestDelay);
      if (due > Now()) {
        co_await engine::RealSeconds(due - Now());
      } else if (!co_await engine::RunOnWorker([self] { return self->Flush(); })) {
        self->_firstChange = self->_lastChange = Now();
      }
    }
    self->_isWriterRunning = false;
  }

  bool IsAnyWaiting() const {
    std::lock_guard lock(_mutex);
    return !_waiting.empty();
  }
  // With _files locked.
  bool Save(const std::string& name, std::string_view text) {
    try {
      engine::WriteFile(path / name, text, _temporary);
      return true;
    } catch (...) {
      ZelLog::Error("DataCacheLocal", engine::Format("Failed to save key : {0}. Will retry later. {1}", name,
                                                     engine::FullTextOf(std::current_exception())));
      return false;
    }
  }
  void Forget(const std::string& name) {
    std::lock_guard lock(_mutex);
    _waiting.erase(name);
  }

  // Beside the folder, where nobody takes it for a key.
  const std::filesystem::path _temporary = path.string() + ".new";
  std::mutex _files;  // held while files change; taken before the other one
  mutable std::mutex _mutex;
  OrderedMap<std::string, std::string> _waiting;

  // The main thread's.
  double _firstChange = 0, _lastChange = 0;  // of those that wait
  bool _isWriterRunning = false;
};

FileStorage::FileStorage() {
  engine::MakePrivateFolder(StoragePath());
  Flush();
  _memoryCache = Folder::Current().Waiting();
  engine::App& app = engine::App::Current();
  _focusChanged = app.FocusChanged.Subscribe(this, &FileStorage::FocusChanged);
  _quitting = app.Quitting.Subscribe(this, &FileStorage::Flush);
}

void FileStorage::Dispose() {
  _focusChanged.Dispose();
  _quitting.Dispose();
}

std::string FileStorage::GetString(std::string_view key, std::string other) {
  const std::string name = SanitizeKey(key);
  if (const auto found = _memoryCache.find(name); found != _memoryCache.end()) return found->second;
  std::string text = GetStringStatic(name);
  if (text.empty()) return other;
  return _memoryCache.try_emplace(name, std::move(text)).first->second;
}

void FileStorage::SetString(std::string_view key, std::string text) {
  const std::string name = SanitizeKey(key);
  _memoryCache.insert_or_assign(name, text);
  Folder::Current().WriteSoon(name, std::move(text));
}

bool FileStorage::HasKey(std::string_view key) const {
  const std::string name = SanitizeKey(key);
  return _memoryCache.contains(name) || std::filesystem::exists(StoragePath() / name);
}

void FileStorage::DeleteKey(std::string_view key) {
  _memoryCache.erase(SanitizeKey(key));
  DeleteKeyStatic(key);
}

void FileStorage::DeleteAll() {
  _memoryCache.clear();
  DeleteAllStatic();
}

void FileStorage::Flush() { Folder::Current().Flush(); }

std::map<std::string, std::string> FileStorage::GetAllData(std::map<std::string, std::string> data) {
  Flush();  // what has no file yet would be missing
  for (const std::string& name : GetKeys()) data[name] = GetString(name);
  return data;
}

const std::filesystem::path& FileStorage::StoragePath() { return Folder::Current().path; }

std::vector<std::string> FileStorage::GetKeys() {
  std::vector<std::string> names;
  if (!std::filesystem::exists(StoragePath())) return names;
  for (const auto& entry : std::filesystem::directory_iterator(StoragePath())) {
    if (entry.is_regular_file()) names.push_back(entry.path().filename().string());
  }
  return names;
}

std::string FileStorage::GetStringStatic(std::string_view key, std::string other) {
  auto text = engine::ReadText(StoragePath() / SanitizeKey(key));
  return text && !text->empty() ? *std::move(text) : other;
}

void FileStorage::SetStringStatic(std::string_view key, std::string_view text) {
  Folder::Current().SaveNow(SanitizeKey(key), text);
}

void FileStorage::DeleteKeyStatic(std::string_view key) { Folder::Current().Delete(SanitizeKey(key)); }

void FileStorage::DeleteAllStatic() { Folder::Current().DeleteAll(); }

}  // namespace vantor
