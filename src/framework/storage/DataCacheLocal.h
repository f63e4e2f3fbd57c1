#pragma once

#include "core/services/Service.h"
#include "core/values/TypeExtensions.h"
#include "framework/storage/Duration.h"
#include "framework/storage/FileStorage.h"

namespace vantor {

// How the store holds a T: classes that derive from Shared by Ptr, other values by shared_ptr.
template <class T>
using Stored = std::conditional_t<std::is_base_of_v<engine::Shared, T>, engine::Ptr<T>, std::shared_ptr<T>>;
template <class K, class V>
using Dictionary = std::shared_ptr<OrderedMap<K, V>>;

// How a value is stored. Others store these numbers.
ENGINE_ENUM(ValueKind, PLAYER_PREF_INT = 1, PLAYER_PREF_FLOAT, FILE_STORAGE_STRING);

// What the device remembers from one start to the next, by keys that begin with their owner, such as
// "PlayerInventory.Inventory". Numbers, flags and short texts are preferences; numbers of 64 bits, long texts, objects
// and dictionaries have a file each. Setters answer whether the stored value changed.
//
// A key has one value. A setter of another kind replaces it, and getters convert it where they can.
//
// Objects aren't copied: whoever asks for a key gets the very object that was set or read last. He may change it, and
// sets it again to have it written.
class DataCacheLocal : public engine::Shared, public IService, public IInitSensitiveService {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // Everything is on the disk when it returns, written in one step. What can't be written is logged and goes with the
  // next save. It also happens when the application loses focus and when it quits.
  void Save();

  // --- preferences: 0, false and 0.0 are what an absent key has already, and aren't stored for it. Whoever reads one
  // with another default stores that default first. ---

  bool SetInt(std::string_view key, int value);
  int GetInt(std::string_view key, int other = 0) const;
  bool SetBool(std::string_view key, bool value) { return SetInt(key, value ? 1 : 0); }
  bool GetBool(std::string_view key, bool other = false) const { return GetInt(key, other ? 1 : 0) != 0; }
  bool SetFloat(std::string_view key, float value);
  float GetFloat(std::string_view key, float other = 0) const;
  void SetString(std::string_view key, std::string value);
  std::string GetString(std::string_view key, std::string other = {}) const;

  // --- files ---

  bool SetLong(std::string_view key, int64_t value);
  // What an absent key is answered with stays its value until the next start. So it is with a text that is no number,
  // of which the log is told.
  int64_t GetLong(std::string_view key, int64_t other = 0);
  bool SetStringInFile(std::string_view key, std::string value);
  std::string GetStringFromFile(std::string_view key, std::string other = {}) const;

  // Stored as {"value": ...}, or as it is when it isn't wrapped. Of what can't be read the log is told, and the default
  // takes its place until the next start. Throws InvalidCastError when the key has an object of another type.
  template <class T>
  bool SetObject(std::string_view key, std::shared_ptr<T> value, bool wrapInCacheObject = true) {
    return SetEntry(key, EntryOf(std::move(value)), wrapInCacheObject);
  }
  template <class T>
  bool SetObject(std::string_view key, engine::Ptr<T> value, bool wrapInCacheObject = true) {
    return SetEntry(key, EntryOf(std::move(value)), wrapInCacheObject);
  }
  template <class T>
  Stored<T> GetObject(std::string_view key, Stored<T> other = {}, bool wrapInCacheObject = true) {
    const auto object = GetEntry(key, EntryOf(std::move(other)), wrapInCacheObject);
    if constexpr (std::is_base_of_v<engine::Shared, T>) {
      return object ? *static_cast<engine::Ptr<T>*>(object.get()) : nullptr;
    } else {
      return std::static_pointer_cast<T>(object);
    }
  }
  // Stored as {"keys": [...], "values": [...]}.
  template <class K, class V>
  bool SetDictionary(std::string_view key, Dictionary<K, V> value) {
    return SetObject(key, std::move(value), false);
  }
  template <class K, class V>
  Dictionary<K, V> GetDictionary(std::string_view key, Dictionary<K, V> other = {}) {
    return GetObject<OrderedMap<K, V>>(key, std::move(other), false);
  }
  template <class T>
  static constexpr bool IsSupportedType() {
    return IsEngineSerialized<T>();
  }

  // --- values that come as text, such as those of GetAllData or of a server ---

  // As a number when the number stands for the very same text, and else in a file. Answers which it was.
  ValueKind SetText(std::string_view key, std::string text);

  // --- values with an end, given as a time span (90min) or a Duration (3, TIME_UNIT::Days) ---

  void SetInt(std::string_view key, int value, TimeSpan duration) { SetExpiry(key, duration), SetInt(key, value); }
  void SetBool(std::string_view key, bool value, TimeSpan duration) { SetExpiry(key, duration), SetBool(key, value); }
  void SetFloat(std::string_view key, float value, TimeSpan duration) {
    SetExpiry(key, duration);
    SetFloat(key, value);
  }
  void SetString(std::string_view key, std::string value, TimeSpan duration) {
    SetExpiry(key, duration);
    SetString(key, std::move(value));
  }
  void SetLong(std::string_view key, int64_t value, TimeSpan duration) {
    SetExpiry(key, duration);
    SetLong(key, value);
  }
  template <class Pointer>
  void SetObject(std::string_view key, Pointer value, TimeSpan duration, bool wrapInCacheObject = true) {
    SetExpiry(key, duration);
    SetObject(key, std::move(value), wrapInCacheObject);
  }
  template <class K, class V>
  void SetDictionary(std::string_view key, Dictionary<K, V> value, TimeSpan duration) {
    SetObject(key, std::move(value), duration, false);
  }

  // The default once the end has come, and for values that were stored without one.
  int GetTemporaryInt(std::string_view key, int other = 0) { return IsLive(key) ? GetInt(key, other) : other; }
  bool GetTemporaryBool(std::string_view key, bool other = false) { return IsLive(key) ? GetBool(key, other) : other; }
  float GetTemporaryFloat(std::string_view key, float other = 0) { return IsLive(key) ? GetFloat(key, other) : other; }
  std::string GetTemporaryString(std::string_view key, std::string other = {}) {
    return IsLive(key) ? GetString(key, std::move(other)) : other;
  }
  int64_t GetTemporaryLong(std::string_view key, int64_t other = 0) {
    return IsLive(key) ? GetLong(key, other) : other;
  }
  template <class T>
  Stored<T> GetTemporaryObject(std::string_view key, Stored<T> other = {}) {
    return IsLive(key) ? GetObject<T>(key, std::move(other)) : other;
  }
  template <class K, class V>
  Dictionary<K, V> GetTemporaryDictionary(std::string_view key, Dictionary<K, V> other = {}) {
    return IsLive(key) ? GetDictionary<K, V>(key, std::move(other)) : other;
  }

  // Milliseconds since 1970, now or so much later.
  static int64_t GetTimeStamp(int64_t offset = 0);
  static int64_t GetTimeStamp(int duration, TIME_UNIT unit) {
    return GetTimeStamp(duration * static_cast<int64_t>(unit));
  }

  // --- keys ---

  bool HasDataKey(std::string_view key) const;
  bool DeleteKey(std::string key);  // answers whether there was something
  // Every key that a setter changed, in the order of their first changes.
  const std::vector<std::string>& GetSavedKeys() const { return *_dataCacheKeysList; }
  // The next read of these keys makes new objects from the stored texts.
  void ClearCachedKeys(const std::vector<std::string>& keys);
  // Adds the stored texts of all keys; files go by their names.
  std::map<std::string, std::string> GetAllData(std::map<std::string, std::string> data = {});
  void DeleteDataCache();

  // --- without the service. One that runs doesn't notice. ---

  static void SetStringStatic(std::string_view key, std::string value);
  static std::string GetStringStatic(std::string_view key, std::string other = {});
  static void SetStringInFileStatic(std::string_view key, std::string_view value);
  static std::string GetStringFromFileStatic(std::string_view key, std::string other = {});
  static void DeleteKeyStatic(std::string_view key);
  static void ClearAllLocalData();
  static void ClearAllZelkorData();  // all registered keys

 private:
  struct Entry {
    const engine::ValueType* type = nullptr;
    std::shared_ptr<void> object;  // none is a value too
  };
  template <class T>
  static Entry EntryOf(std::shared_ptr<T> object) {
    static_assert(IsSupportedType<T>(), "Only what has a ValueType can be stored: describe the class.");
    return {&engine::TypeOf<T>(), std::move(object)};
  }
  template <class T>
  static Entry EntryOf(engine::Ptr<T> object) {
    using Pointer = engine::Ptr<T>;
    return {&engine::TypeOf<Pointer>(), object ? std::make_shared<Pointer>(std::move(object)) : nullptr};
  }
  bool SetEntry(std::string_view key, Entry entry, bool isWrapped);
  std::shared_ptr<void> GetEntry(std::string_view key, Entry other, bool isWrapped);

  void SetExpiry(std::string_view key, TimeSpan duration);
  bool IsLive(std::string_view key);
  template <class T>
  T GetNumber(std::string_view key, T other) const;
  void PreferenceChanged(std::string_view key);
  void Register(std::string_view key);
  void FocusChanged(bool hasFocus);

  engine::Ptr<FileStorage> _fileStorage;
  OrderedMap<std::string, Entry> _cache;
  std::shared_ptr<std::vector<std::string>> _dataCacheKeysList = std::make_shared<std::vector<std::string>>();
  bool updatedKeysList = false;
  engine::Subscription _focusChanged, _quitting, _savedTogether;
};

}  // namespace vantor
