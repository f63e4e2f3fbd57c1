/*
 * Loads keyed values from a JSON file on construction and writes them back through one Writer. Set
 * and the deletions raise _version when they alter the map. At the end of a frame SaveInBackground
 * hands the whole text to a worker, while Save writes on the calling thread. Both end in
 * Writer::Write, which compares versions, so a late worker can't put old text over newer text.
 */
#include "engine/system/Preferences.h"

#include <atomic>
#include <filesystem>
#include <limits>
#include <mutex>

#include "engine/base/App.h"
#include "engine/base/NumberText.h"
#include "engine/base/Workers.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/types/Json.h"

namespace engine {

// Keeps writes in order, whichever thread they come from.
class Preferences::Writer {
 public:
  explicit Writer(std::filesystem::path file) : file(std::move(file)) {}

  // The text is made only for a version newer than the last one written; the other changes go to
  // the journal either way. If Save has written version 7 while a worker still waits with 5, the
  // worker's text is dropped.
  void Write(uint64_t version, const std::function<std::string()>& text, std::vector<Journal::Change> changes = {}) {
    std::lock_guard lock(_mutex);
    if (version > _written) changes.push_back({file, text()});
    _written = std::max(_written, version);  // also when it fails: the journal writes it later
    _journal.Write(std::move(changes));
  }

  const std::filesystem::path file;
  // Set by SaveInBackground and cleared by its worker, so one background write runs at a time.
  std::atomic<bool> busy{false};

 private:
  Journal& _journal = Journal::Current();  // workers can't ask for it
  std::mutex _mutex;
  uint64_t _written = 0;
};

Preferences& Preferences::Current() { return App::Current().Static<Preferences>(); }

Preferences::Preferences()
    : _writer(std::make_shared<Writer>(Application::Current().DataFolder() / "preferences.json")) {
  // Needs _writer for the path. Loading leaves _version at 0, so values that were merely read
  // cause no write.
  Load();
  App::Current().On(Stage::FrameEnd, [this] { SaveInBackground(); });
}

// An exception that left a destructor would end the program, so a failed last write is only
// logged.
Preferences::~Preferences() {
  try {
    Save();
  } catch (...) {
    LogCallbackError();
  }
}

void Preferences::Load() {
  const std::optional<std::string> text = Journal::Current().Read(_writer->file);
  if (!text) return;
  try {
    const JsonDocument document(*text);
    const JsonValue root = document.Root();
    for (const JsonValue value : root["integers"]) {
      const int64_t number = value.Int().value_or(0);
      // A number that doesn't fit 32 bits is left out: 4294967297 would be cut to 1, which differs
      // from it.
      if (static_cast<int32_t>(number) == number) {
        _values.emplace(value.Key(), static_cast<int32_t>(number));
      }
    }
    for (const JsonValue value : root["floats"]) {
      _values.emplace(value.Key(),
                      static_cast<float>(value.Double().value_or(std::numeric_limits<double>::quiet_NaN())));
    }
    for (const JsonValue value : root["texts"]) _values.emplace(value.Key(), value.TextOr(""));
  } catch (const FormatError& error) {
    SetAside(*text, error.Message());
  }
}

void Preferences::SetAside(const std::string& text, const std::string& reason) {
  std::filesystem::path kept = _writer->file;
  kept += ".broken";
  try {
    WriteFile(kept, text);
    LogError("The preferences can't be read and start anew; the old ones are kept in " + kept.string() + ". " + reason);
  } catch (const FileError& error) {
    _isKept = true;
    LogError("The preferences can't be read, nor be kept elsewhere, so nothing is stored. " + reason + " " +
             error.Message());
  }
}

std::optional<std::string> Preferences::GetText(std::string_view key) const {
  const Value* value = Find(key);
  if (value == nullptr) return std::nullopt;
  if (const auto* text = std::get_if<std::string>(value)) return *text;
  if (const auto* number = std::get_if<float>(value)) return NumberText(*number);
  return NumberText(std::get<int32_t>(*value));
}

// Values of different kinds are unequal, so 3 replaced by "3" counts as a change. Setting an equal
// value again leaves _version alone and causes no write.
void Preferences::Set(std::string_view key, Value value) {
  auto entry = _values.find(key);
  if (entry == _values.end()) {
    _values.emplace(key, std::move(value));
  } else if (entry->second != value) {
    entry->second = std::move(value);
  } else {
    return;
  }
  ++_version;
}

void Preferences::DeleteKey(std::string_view key) {
  const auto entry = _values.find(key);
  if (entry == _values.end()) return;
  _values.erase(entry);
  ++_version;
}

void Preferences::DeleteAll() {
  if (!_values.empty()) ++_version;
  _values.clear();
}

void Preferences::Save(std::vector<Journal::Change> others) {
  // Version 0 is never newer than what was written, so a kept file stays untouched while the
  // others are still written.
  _writer->Write(_isKept ? 0 : _version, [this] { return ToText(); }, std::move(others));
}

void Preferences::SaveInBackground() {
  // The exchange must come last: it sets busy, and a return after that for another reason would
  // leave it set, with no worker to clear it.
  if (_isKept || _handedOver == _version || _writer->busy.exchange(true)) return;
  _handedOver = _version;
  // The task holds copies and a share of the writer, so it reads no map that the main thread may
  // change and can outlive this object.
  App::Current().Workers().Run([writer = _writer, version = _version, text = ToText()] {
    try {
      writer->Write(version, [&] { return text; });
    } catch (...) {
      LogCallbackError();
    }
    writer->busy = false;
  });
}

// Groups the values by kind, under the names that Load reads, so that each comes back as the kind
// it was.
std::string Preferences::ToText() const {
  JsonWriter json(true);
  json.BeginObject();
  const auto writeAll = [&]<class T>(std::string_view name, void (*write)(JsonWriter&, const T&)) {
    json.Key(name);
    json.BeginObject();
    for (const auto& [key, value] : _values) {
      if (const T* typed = std::get_if<T>(&value)) {
        json.Key(key);
        write(json, *typed);
      }
    }
    json.EndObject();
  };
  // The plus makes the lambda a function pointer, from which writeAll can deduce T.
  writeAll("integers", +[](JsonWriter& to, const int32_t& value) { to.Int(value); });
  writeAll("floats", +[](JsonWriter& to, const float& value) { to.Float(value); });
  writeAll("texts", +[](JsonWriter& to, const std::string& value) { to.Text(value); });
  json.EndObject();
  return json.TakeResult();
}

}  // namespace engine
