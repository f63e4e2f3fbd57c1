#include "framework/storage/FileStorage.h"

#include <algorithm>
#include <mutex>

#include "core/log/ZelLog.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/base/Workers.h"
#include "engine/system/Application.h"
#include "engine/system/Preferences.h"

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
  ~Folder() {
    _holds = 0;
    Flush(false);
  }

  const std::filesystem::path path = engine::Application::Current().DataFolder() / "DataCacheLocal";

  using Texts = OrderedMap<std::string, std::optional<std::string>>;  // none: the file goes

  void WriteSoon(const std::string& name, std::optional<std::string> text) {
    _lastChange = Now();
    {
      std::lock_guard lock(_mutex);
      if (_waiting.empty()) _firstChange = _lastChange;
      _waiting.insert_or_assign(name, std::move(text));
    }
    if (!std::exchange(_isWriterRunning, true)) RunWriter(this).Forget();
  }

  std::optional<std::string> Read(const std::string& name) const {
    {
      std::lock_guard lock(_mutex);
      if (const auto found = _waiting.find(name); found != _waiting.end()) return found->second;
    }
    return _journal.Read(path / name);
  }
  bool Has(const std::string& name) const {
    {
      std::lock_guard lock(_mutex);
      if (const auto found = _waiting.find(name); found != _waiting.end()) return found->second.has_value();
    }
    return _journal.Has(path / name);
  }
  std::vector<std::string> Names() const {
    std::vector<std::string> names = _journal.Names(path);
    std::lock_guard lock(_mutex);
    for (const auto& [name, text] : _waiting) {
      std::erase(names, name);
      if (text) names.push_back(name);
    }
    return names;
  }

  void SetHeld(bool isHeld) {
    std::lock_guard lock(_mutex);
    _holds += isHeld ? 1 : -1;
    _mayWorkerWrite = false;
  }

  // False when it couldn't be done; all waits on.
  bool Flush(bool withPreferences, bool isWorker = false) {
    std::lock_guard files(_files);
    Texts texts;
    {
      std::lock_guard lock(_mutex);
      if (_holds > 0 || (isWorker && !_mayWorkerWrite)) return true;
      texts = _waiting;
    }
    std::vector<engine::Journal::Change> changes;
    for (const auto& [name, text] : texts) changes.push_back({path / name, text});
    try {
      if (withPreferences) {
        engine::Preferences::Current().Save(std::move(changes));
      } else {
        _journal.Write(std::move(changes));
      }
    } catch (...) {
      std::string names;
      for (const auto& [name, text] : texts) names += " " + name;
      ZelLog::Error("DataCacheLocal", engine::Format("Failed to save keys :{0}. Will retry later. {1}", names,
                                                     engine::FullTextOf(std::current_exception())));
      return false;
    }
    std::lock_guard lock(_mutex);
    for (const auto& [name, text] : texts) {
      const auto found = _waiting.find(name);
      if (found != _waiting.end() && found->second == text) _waiting.erase(found);  // else a newer one came meanwhile
    }
    return true;
  }

  // At once, but for what is saved together, and what can't be written now.
  void SaveNow(const std::string& name, std::string_view text) {
    WriteSoon(name, std::string(text));
    Flush(false);
  }

  // What can't be deleted now goes later.
  void Delete(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
      if (Has(name)) WriteSoon(name, std::nullopt);
    }
    Flush(false);
  }
  void DeleteAll() { Delete(Names()); }

 private:
  static engine::Task<> RunWriter(Folder* self) {
    while (self->IsAnyWaiting()) {
      const double due = std::min(self->_lastChange + kDelay, self->_firstChange + kLongestDelay);
      if (due > Now()) {
        co_await engine::RealSeconds(due - Now());
      } else if (!co_await self->FlushOnWorker()) {
        self->_firstChange = self->_lastChange = Now();
      }
    }
    self->_isWriterRunning = false;
  }

  // Once a hold has begun, its end has to write first: what is held goes in one step with the preferences.
  engine::Task<bool> FlushOnWorker() {
    {
      std::lock_guard lock(_mutex);
      _mayWorkerWrite = true;
    }
    return engine::RunOnWorker([this] { return Flush(false, true); });
  }

  bool IsAnyWaiting() const {
    std::lock_guard lock(_mutex);
    return !_waiting.empty();
  }
  engine::Journal& _journal = engine::Journal::Current();  // workers can't ask for it
  std::mutex _files;                                       // held while files change; taken before the other one
  mutable std::mutex _mutex;
  Texts _waiting;
  int _holds = 0;
  bool _mayWorkerWrite = false;

  // The main thread's.
  double _firstChange = 0, _lastChange = 0;  // of those that wait
  bool _isWriterRunning = false;
};

FileStorage::FileStorage() {
  Flush();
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
  std::optional<std::string> text = Folder::Current().Read(name);
  if (!text || text->empty()) return other;
  return _memoryCache.try_emplace(name, *std::move(text)).first->second;
}

void FileStorage::SetString(std::string_view key, std::string text) {
  const std::string name = SanitizeKey(key);
  _memoryCache.insert_or_assign(name, text);
  Folder::Current().WriteSoon(name, std::move(text));
}

bool FileStorage::HasKey(std::string_view key) const {
  const std::string name = SanitizeKey(key);
  return _memoryCache.contains(name) || Folder::Current().Has(name);
}

void FileStorage::DeleteKey(std::string_view key) {
  _memoryCache.erase(SanitizeKey(key));
  DeleteKeyStatic(key);
}

void FileStorage::DeleteAll() {
  _memoryCache.clear();
  DeleteAllStatic();
}

void FileStorage::Flush() { Folder::Current().Flush(true); }

void FileStorage::SetHeld(bool isHeld) { Folder::Current().SetHeld(isHeld); }

std::map<std::string, std::string> FileStorage::GetAllData(std::map<std::string, std::string> data) {
  for (const std::string& name : GetKeys()) data[name] = GetString(name);
  return data;
}

const std::filesystem::path& FileStorage::StoragePath() { return Folder::Current().path; }

std::vector<std::string> FileStorage::GetKeys() { return Folder::Current().Names(); }

std::string FileStorage::GetStringStatic(std::string_view key, std::string other) {
  auto text = engine::Journal::Current().Read(StoragePath() / SanitizeKey(key));
  return text && !text->empty() ? *std::move(text) : other;
}

void FileStorage::SetStringStatic(std::string_view key, std::string_view text) {
  Folder::Current().SaveNow(SanitizeKey(key), text);
}

void FileStorage::DeleteKeyStatic(std::string_view key) { Folder::Current().Delete({SanitizeKey(key)}); }

void FileStorage::DeleteAllStatic() { Folder::Current().DeleteAll(); }

}  // namespace vantor
