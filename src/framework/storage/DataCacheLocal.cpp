/*
 * Stores a key's value as a preference or as a file, and moves it to the other place when a setter
 * of the other kind changes it. A changed value drops the decoded entry of its key, goes into one
 * store, is then removed from the other and enters the key registry, which reaches the disk with a
 * later Save. Readers of ints, floats and strings ask the preferences first and then the file.
 * Longs and objects are decoded from the file's text, or the preference's where there is no file,
 * and stay in _cache. AsyncInit comes first, since it creates the storage that the others use.
 */
#include "framework/storage/DataCacheLocal.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/log/ZelLog.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/system/Preferences.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"
#include "framework/storage/SavedTogether.h"

namespace vantor {

using engine::Preferences;

namespace {

constexpr const char* kEmitter = "DataCacheLocal";
// The end of a dated value is a long under a key of its own: that of "coins" is in "coins_date".
constexpr const char* TEMP_KEY_SUFFIX = "_date";
// The largest size the cache had at a save, by which the next start reserves its room.
constexpr const char* CACHE_AVERAGE_COUNT = "DATACACHE_KEYS_COUNT";
constexpr int kMostExpectedKeys = 4096;  // the count may be damaged
constexpr const char* CACHE_KEYS_KEY = "DataCache_Keys";
constexpr const char* PATCH_CACHE_KEY = "PlayerPrefsToFileStoragePatch2";

using Keys = std::vector<std::string>;

// By the key: the text itself may be somebody's account.
void LogUnreadable(std::string_view key, const engine::Error& error) {
  ZelLog::Error(kEmitter, engine::Format("Failed to parse json string {0}, reason : {1}", key, error.Message()));
}

// What can't be written now stays in memory, and goes with the next save: it answers false. What is SavedTogether goes
// at the end.
bool SavePreferences() {
  // True though nothing is written yet: PreferenceChanged may then delete the old file, as that
  // deletion waits for the same end.
  if (SavedTogether::IsAny()) return true;
  try {
    Preferences::Current().Save();
    return true;
  } catch (...) {
    ZelLog::Error(kEmitter,
                  "Failed to save the preferences. Will retry later. " + engine::FullTextOf(std::current_exception()));
    return false;
  }
}

// The registry of the keys, from its stored text.
Keys ReadKeys(const std::string& text) {
  try {
    // The text has the wrapped form that SetObject writes, such as {"value":["a","b"]}. No text
    // means no keys and is no error.
    return text.empty() ? Keys() : engine::FromJson<engine::ValueRecord<Keys>>(text).value;
  } catch (const engine::FormatError& error) {
    LogUnreadable(CACHE_KEYS_KEY, error);
    return {};
  }
}

// Earlier versions kept every value as a preference. The first start copies them into files, the next one sees that
// nothing is left to do.
void PatchPlayerPrefsToFileStorage(FileStorage& files) {
  Preferences& preferences = Preferences::Current();
  if (preferences.GetInt(PATCH_CACHE_KEY) > 0) return;
  bool isAnyCopied = false;
  for (const std::string& key : ReadKeys(preferences.GetString(CACHE_KEYS_KEY))) {
    const std::string text = preferences.GetString(key);
    // A file that is there already is newer than the preference and wins. This also makes a second
    // pass over the same keys copy nothing.
    if (text.empty() || files.HasKey(key)) continue;
    files.SetString(key, text);
    isAnyCopied = true;
  }
  files.Flush();
  // The guard is set only by a pass that found nothing to copy. A start that ends before its files
  // are written leaves it at 0, and the next one tries again.
  if (!isAnyCopied) preferences.SetInt(PATCH_CACHE_KEY, 1);
}

std::shared_ptr<void> ReadObject(const engine::ValueType& type, const std::string& text, bool isWrapped) {
  const engine::JsonDocument document(text);
  const engine::JsonValue json = isWrapped ? document.Root()["value"] : document.Root();
  // A stored null is a value, a missing one isn't: {"value":null} gives no object and no error,
  // while {} goes on to Read and ends as a FormatError.
  if (json.Exists() && json.IsNull()) return nullptr;
  std::shared_ptr<void> object = type.New();
  engine::ReadContext context;
  if (!type.Read(object.get(), json, context)) throw engine::FormatError("This is no " + type.Name() + ".");
  return object;
}

}  // namespace

// --- the service ---

void DataCacheLocal::Describe(engine::TypeBuilder& type) {
  type.Class<DataCacheLocal>("Zelkor.DataCacheLocalNS.DataCacheLocal").Base<IService>();
}

engine::Task<ServiceInitializationResponse> DataCacheLocal::AsyncInit() {
  // Others may have stored something since a reset.
  if (_fileStorage && updatedKeysList) SetObject(CACHE_KEYS_KEY, _dataCacheKeysList);
  _fileStorage = engine::New<FileStorage>();
  PatchPlayerPrefsToFileStorage(*_fileStorage);
  // Before the registry is read, or GetObject would answer with the list that is still cached.
  _cache.clear();
  // The first start reserves 32. A damaged count is harmless: a negative one reserves nothing, and
  // 2147483647 no more than 4096.
  _cache.reserve(static_cast<size_t>(std::clamp(GetInt(CACHE_AVERAGE_COUNT, 32), 0, kMostExpectedKeys)));
  // GetStringFromFile falls back on the preferences, so a registry that was never moved into a
  // file is found too. An absent or unreadable one comes as null and gives way to an empty list.
  _dataCacheKeysList = GetObject<Keys>(CACHE_KEYS_KEY);
  if (!_dataCacheKeysList) _dataCacheKeysList = std::make_shared<Keys>();
  updatedKeysList = false;
  // All three lead to Save, which needs the storage and the registry, so they are subscribed after
  // both exist.
  _focusChanged = engine::App::Current().FocusChanged.Subscribe(this, &DataCacheLocal::FocusChanged);
  _quitting = engine::App::Current().Quitting.Subscribe(this, &DataCacheLocal::Save);
  _savedTogether = SavedTogether::Ended().Subscribe(this, &DataCacheLocal::Save);
  co_return ServiceInitializationResponse::Success;
}

// The disposed storage stays in its member: others may still call setters until the next AsyncInit
// replaces it.
void DataCacheLocal::ResetService() {
  if (!_fileStorage) return;
  _focusChanged.Dispose();
  _quitting.Dispose();
  _savedTogether.Dispose();
  _fileStorage->Dispose();
  Save();  // the next initialisation reads everything from the disk
}

void DataCacheLocal::FocusChanged(bool hasFocus) {
  if (!hasFocus) Save();
}

void DataCacheLocal::Save() {
  if (SavedTogether::IsAny()) return;  // it calls again
  // The count only grows: with 40 stored and 12 entries it stays 40, with 50 entries it becomes
  // 50. It goes before the registry, because setting it may register its own key.
  SetInt(CACHE_AVERAGE_COUNT, std::max(GetInt(CACHE_AVERAGE_COUNT), static_cast<int>(_cache.size())));
  if (updatedKeysList) {
    SetObject(CACHE_KEYS_KEY, _dataCacheKeysList);
    // Cleared after the write, since SetObject may register CACHE_KEYS_KEY itself and raise the
    // flag again.
    updatedKeysList = false;
  }
  _fileStorage->Flush();
}

// --- preferences ---

// Where there is no preference of the kind, there may be a value of another one.
template <class T>
T DataCacheLocal::GetNumber(std::string_view key, T other) const {
  // What an int can't hold exactly isn't rounded or cut: "1.5" and "5000000000" both answer with
  // the default, while " 8" gives 8.
  return ParseExactly<T>(GetStringFromFile(key)).value_or(other);
}

int DataCacheLocal::GetInt(std::string_view key, int other) const {
  // A stored value may equal this mark. GetNumber then reads the same preference as text, and
  // "-2147483648" parses to the same number.
  constexpr int kNone = std::numeric_limits<int>::min();
  const int value = Preferences::Current().GetInt(key, kNone);
  return value != kNone ? value : GetNumber(key, other);
}

float DataCacheLocal::GetFloat(std::string_view key, float other) const {
  // NaN marks the absent preference; as it equals nothing, not even itself, it takes isnan to find
  // it.
  const float value = Preferences::Current().GetFloat(key, std::numeric_limits<float>::quiet_NaN());
  return !std::isnan(value) ? value : GetNumber(key, other);
}

std::string DataCacheLocal::GetString(std::string_view key, std::string other) const {
  std::string text = GetStringStatic(key);
  // An empty text doesn't tell an absent key from one of another kind, so the file and the
  // preference's own text are asked next: an int 42 comes out as "42".
  return !text.empty() ? text : GetStringFromFile(key, std::move(other));
}

// Called once the preference has its new value. The cached entry goes because GetLong and
// GetObject would still answer with the old one.
void DataCacheLocal::PreferenceChanged(std::string_view key) {
  _cache.erase(key);
  // The new value is on the disk before the old one goes.
  if (_fileStorage->HasKey(key) && SavePreferences()) _fileStorage->DeleteKey(key);
  Register(key);
}

bool DataCacheLocal::SetInt(std::string_view key, int value) {
  // The comparison goes across kinds: where a file holds "007", setting 7 changes nothing and the
  // file stays.
  if (GetInt(key) == value) return false;
  Preferences::Current().SetInt(key, value);
  PreferenceChanged(key);
  return true;
}

bool DataCacheLocal::SetFloat(std::string_view key, float value) {
  // No two different floats are closer than this bound, so even the neighbour of 0.1 counts as a
  // change.
  if (std::abs(GetFloat(key) - value) < std::numeric_limits<float>::denorm_min()) return false;
  Preferences::Current().SetFloat(key, value);
  PreferenceChanged(key);
  return true;
}

void DataCacheLocal::SetString(std::string_view key, std::string value) {
  // Nothing is compared here, so an empty text is stored and registered as well.
  SetStringStatic(key, std::move(value));
  PreferenceChanged(key);
}

// --- files ---

bool DataCacheLocal::SetStringInFile(std::string_view key, std::string value) {
  // A preference counts by its text: where the int 5 is stored, "5" is no change and the
  // preference stays. An empty text for an absent key makes no file.
  if (GetStringFromFile(key) == value) return false;
  _cache.erase(key);
  _fileStorage->SetString(key, std::move(value));
  if (Preferences::Current().HasKey(key)) {
    // The file is written before the preference goes, so that a sudden end leaves the value in at
    // least one place.
    _fileStorage->Flush();
    Preferences::Current().DeleteKey(key);
  }
  Register(key);
  return true;
}

std::string DataCacheLocal::GetStringFromFile(std::string_view key, std::string other) const {
  return _fileStorage->GetString(key, Preferences::Current().GetText(key).value_or(std::move(other)));
}

bool DataCacheLocal::SetLong(std::string_view key, int64_t value) {
  const bool isChanged = SetStringInFile(key, engine::NumberText(value));
  // After the write, which drops the key's entry. It also replaces a cached object of another
  // type.
  _cache.insert_or_assign(std::string(key), EntryOf(std::make_shared<int64_t>(value)));
  return isChanged;
}

int64_t DataCacheLocal::GetLong(std::string_view key, int64_t other) {
  if (!_cache.contains(key)) {
    // An absent key yields the default as text, and an unreadable text leaves other as it was, so
    // in both cases the default is cached, though not stored.
    const std::string text = GetStringFromFile(key, engine::NumberText(other));
    try {
      other = Parse<int64_t>(text);
    } catch (const engine::FormatError& error) {
      LogUnreadable(key, error);
    }
    _cache.insert_or_assign(std::string(key), EntryOf(std::make_shared<int64_t>(other)));
  }
  // The key is cached by now, so GetEntry reads no text; it adds the check that the entry is a
  // long and throws if it isn't.
  return *std::static_pointer_cast<int64_t>(GetEntry(key, EntryOf(std::shared_ptr<int64_t>()), false));
}

bool DataCacheLocal::SetEntry(std::string_view key, Entry entry, bool isWrapped) {
  engine::JsonWriter json;
  if (isWrapped) {
    json.BeginObject();
    json.Key("value");
  }
  entry.object ? entry.type->Write(entry.object.get(), json) : json.Null();
  if (isWrapped) json.EndObject();
  // Texts are compared, not objects: one that was changed in place is written, and an equal copy
  // answers false but still takes the place of the cached object.
  const bool isChanged = SetStringInFile(key, json.TakeResult());
  _cache.insert_or_assign(std::string(key), std::move(entry));
  return isChanged;
}

std::shared_ptr<void> DataCacheLocal::GetEntry(std::string_view key, Entry other, bool isWrapped) {
  auto entry = _cache.find(key);
  if (entry == _cache.end()) {
    const std::string text = GetStringFromFile(key);
    // The default of an absent key isn't cached, so the next caller may bring another one.
    if (text.empty()) return other.object;
    try {
      // A failed read throws before the assignment, so other still holds the default. That is
      // cached below, and the log hears of the text only once.
      other.object = ReadObject(*other.type, text, isWrapped);
    } catch (const engine::FormatError& error) {
      LogUnreadable(key, error);
    }
    entry = _cache.try_emplace(std::string(key), other).first;
  }
  // Each type has one ValueType, so comparing addresses is enough. Without this check the caller
  // would cast the object to a wrong type.
  if (entry->second.type != other.type) {
    throw engine::InvalidCastError(
        engine::Format("{0} is a {1}, not a {2}.", key, entry->second.type->Name(), other.type->Name()));
  }
  return entry->second.object;
}

// --- values that come as text ---

ValueKind DataCacheLocal::SetText(std::string_view key, std::string text) {
  // Past the setters, for which an absent key has the value 0 already.
  if (const auto whole = engine::ParseInteger<int>(text); whole && engine::NumberText(*whole) == text) {
    // "42" gives back its own text and becomes an int; "007" would come back as "7" and goes on to
    // a file.
    Preferences::Current().SetInt(key, *whole);
    PreferenceChanged(key);
    return ValueKind::PLAYER_PREF_INT;
  }
  const float number = engine::ParseFloat(text).value_or(0);
  // "1.5" passes. "2.0" is whole, "Infinity" isn't finite, and "3.14159265358979" has more digits
  // than a float gives back, so these stay texts.
  if (std::isfinite(number) && std::trunc(number) != number && engine::NumberText(number) == text) {
    Preferences::Current().SetFloat(key, number);
    PreferenceChanged(key);
    return ValueKind::PLAYER_PREF_FLOAT;
  }
  SetStringInFile(key, std::move(text));
  return ValueKind::FILE_STORAGE_STRING;
}

// --- values with an end ---

int64_t DataCacheLocal::GetTimeStamp(int64_t offset) {
  const auto now = engine::App::Current().Clock().UtcNow().time_since_epoch();
  return std::chrono::floor<std::chrono::milliseconds>(now).count() + offset;
}

void DataCacheLocal::SetExpiry(std::string_view key, TimeSpan duration) {
  constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
  const int64_t now = GetTimeStamp();
  const double expiry = static_cast<double>(now) + duration.count();
  // A duration of 0 is in range and ends at once. A negative one fails the first comparison and
  // 1e300 the second; both are capped and never end. As a double kNever is 2^63, so only a strict
  // comparison keeps the cast below within int64_t.
  const bool isInRange = expiry >= static_cast<double>(now) && expiry < static_cast<double>(kNever);
  if (!isInRange) {
    ZelLog::Error(kEmitter, engine::Format("Overflow when trying to add {0} to {1}! Capping at {2}", duration.count(),
                                           now, kNever));
  }
  SetLong(std::string(key) + TEMP_KEY_SUFFIX, isInRange ? static_cast<int64_t>(expiry) : kNever);
}

bool DataCacheLocal::IsLive(std::string_view key) {
  // At the very millisecond of the end the value is over. Without a date GetLong answers 0, which
  // is long past.
  return GetTimeStamp() < GetLong(std::string(key) + TEMP_KEY_SUFFIX);
}

// --- keys ---

void DataCacheLocal::Register(std::string_view key) {
  // Keeps the keys unique and in the order of their first change.
  if (std::ranges::find(*_dataCacheKeysList, key) != _dataCacheKeysList->end()) return;
  _dataCacheKeysList->emplace_back(key);
  updatedKeysList = true;
}

bool DataCacheLocal::HasDataKey(std::string_view key) const {
  return Preferences::Current().HasKey(key) || _fileStorage->HasKey(key);
}

bool DataCacheLocal::DeleteKey(std::string key) {
  // Before the early return, since a default that GetLong cached has no stored value and would
  // otherwise stay.
  _cache.erase(key);
  if (!HasDataKey(key)) return false;
  if (std::erase(*_dataCacheKeysList, key) > 0) updatedKeysList = true;
  _fileStorage->DeleteKey(key);
  Preferences::Current().DeleteKey(key);
  SavePreferences();
  return true;
}

void DataCacheLocal::ClearCachedKeys(const std::vector<std::string>& keys) {
  // Whoever holds such an object keeps it, but what he changed in it without setting it again is
  // gone for later readers.
  for (const std::string& key : keys) _cache.erase(key);
}

std::map<std::string, std::string> DataCacheLocal::GetAllData(std::map<std::string, std::string> data) {
  data = _fileStorage->GetAllData(std::move(data));
  for (const std::string& key : *_dataCacheKeysList) {
    // emplace leaves alone what is in the map already, so the text of a file wins. Preferences
    // that others set without this store aren't in the registry and don't appear.
    data.emplace(key, Preferences::Current().GetText(key).value_or(""));
  }
  return data;
}

void DataCacheLocal::DeleteDataCache() {
  // The registry isn't sure to list itself, so its key is added for the loop to delete it too.
  _dataCacheKeysList->push_back(CACHE_KEYS_KEY);
  for (const std::string& key : *_dataCacheKeysList) {
    Preferences::Current().DeleteKey(key);
    _fileStorage->DeleteKey(key);
  }
  _dataCacheKeysList->clear();
  // With the flag still up, the next Save would write an empty registry.
  updatedKeysList = false;
  _cache.clear();
  SavePreferences();
}

// --- without the service ---

void DataCacheLocal::SetStringStatic(std::string_view key, std::string value) {
  Preferences::Current().SetString(key, std::move(value));
}
std::string DataCacheLocal::GetStringStatic(std::string_view key, std::string other) {
  return Preferences::Current().GetString(key, std::move(other));
}
void DataCacheLocal::SetStringInFileStatic(std::string_view key, std::string_view value) {
  FileStorage::SetStringStatic(key, value);
}
std::string DataCacheLocal::GetStringFromFileStatic(std::string_view key, std::string other) {
  return FileStorage::GetStringStatic(key, std::move(other));
}

void DataCacheLocal::DeleteKeyStatic(std::string_view key) {
  FileStorage::DeleteKeyStatic(key);
  Preferences::Current().DeleteKey(key);
  SavePreferences();
}

void DataCacheLocal::ClearAllLocalData() {
  FileStorage::DeleteAllStatic();
  // Takes every preference, also those that no registry knows; ClearAllZelkorData leaves these.
  Preferences::Current().DeleteAll();
  SavePreferences();
}

void DataCacheLocal::ClearAllZelkorData() {
  Keys keys = ReadKeys(GetStringStatic(CACHE_KEYS_KEY));  // of earlier versions
  std::ranges::copy(ReadKeys(GetStringFromFileStatic(CACHE_KEYS_KEY)), std::back_inserter(keys));
  if (keys.empty()) return;
  // The registries go last, after the keys they name.
  keys.push_back(CACHE_KEYS_KEY);
  for (const std::string& key : keys) {
    Preferences::Current().DeleteKey(key);
    FileStorage::DeleteKeyStatic(key);
  }
  SavePreferences();
}

}  // namespace vantor
