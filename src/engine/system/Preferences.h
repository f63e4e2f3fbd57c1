#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "engine/system/Journal.h"

namespace engine {

// Small values by key that last from one start to the next. The last write of a key fixes its kind; asked for as
// another kind it answers the default. Changes reach the disk in the background after the frame, or at once with Save.
class Preferences {
 public:
  static Preferences& Current();
  Preferences();
  ~Preferences();

  bool HasKey(std::string_view key) const { return Find(key) != nullptr; }
  int32_t GetInt(std::string_view key, int32_t other = 0) const { return Get(key, other); }
  float GetFloat(std::string_view key, float other = 0) const { return Get(key, other); }
  std::string GetString(std::string_view key, std::string other = {}) const { return Get(key, std::move(other)); }
  // The value as text, whatever its kind.
  std::optional<std::string> GetText(std::string_view key) const;
  void SetInt(std::string_view key, int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void DeleteKey(std::string_view key);
  void DeleteAll();

  // Returns when everything is on the disk, the other files in the same step. Throws FileError.
  void Save(std::vector<Journal::Change> others = {});

 private:
  using Value = std::variant<int32_t, float, std::string>;
  class Writer;

  const Value* Find(std::string_view key) const {
    const auto entry = _values.find(key);
    return entry != _values.end() ? &entry->second : nullptr;
  }
  template <class T>
  T Get(std::string_view key, T other) const {
    const Value* value = Find(key);
    const T* typed = value != nullptr ? std::get_if<T>(value) : nullptr;
    return typed != nullptr ? *typed : std::move(other);
  }
  void Set(std::string_view key, Value value);
  void Load();
  void SetAside(const std::string& text, const std::string& reason);
  void SaveInBackground();
  std::string ToText() const;

  std::shared_ptr<Writer> _writer;
  std::map<std::string, Value, std::less<>> _values;
  uint64_t _version = 0;  // counts changes
  uint64_t _handedOver = 0;
  bool _isKept = false;  // what is stored can't be read, and must not be written over
};

}  // namespace engine
