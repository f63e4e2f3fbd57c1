/*
 * Keeps one save object of each class and moves them between memory and the DataCache, where each
 * is a JSON text under its SaveName. Load fills them and migrates what another version wrote.
 * Later writes go through SaveDirtyProgressions, for marked saves, or SaveProgressions, for all.
 * Both stop for good once Hold is called, which is how a loaded snapshot survives until the next
 * start.
 */
#include "player/saves/GameProgression.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/system/Application.h"
#include "engine/types/Json.h"
#include "framework/storage/SavedTogether.h"
#include "player/store/DataCache.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "GameProgressionService";

}  // namespace

GameProgression::GameProgression(Progressions progressions, engine::Ref<DataCache> dataCache)
    : _dataCache(std::move(dataCache)) {
  for (auto& progression : progressions) Add(std::move(progression));
}

void GameProgression::Add(engine::Ptr<AGameProgression> progression) {
  const AGameProgression& added = *progression;
  const auto isSame = [&](const auto& other) { return typeid(*other) == typeid(added); };
  if (std::ranges::any_of(_progressions, isSame)) {
    throw engine::DuplicateKeyError("There is already a save of the class of " + added.SaveName());
  }
  if (added.Type().Id() != typeid(added)) {  // it would be stored without its fields
    throw engine::InvalidOperationError("The class of " + added.SaveName() + " isn't among the types.");
  }
  _progressions.push_back(std::move(progression));
}

// Compares the exact class, so asking for a base class finds nothing. Get relies on this for its
// static_cast.
AGameProgression& GameProgression::Find(const std::type_info& type) const {
  for (const auto& progression : _progressions) {
    AGameProgression& found = *progression;
    if (typeid(found) == type) return found;
  }
  throw engine::KeyNotFoundError(std::string("There is no save of the class ") + type.name());
}

void GameProgression::Load() {
  const std::string current(engine::Application::Version());
  // A device without a stored version reads as 0.0.0, so its first start runs the migration too.
  _version = _dataCache->GetStringFromFile(VERSION_KEY, "0.0.0");
  for (const auto& progression : _progressions) LoadOrSetAside(*progression, _version == current);
  // Before the version: a kill between the two must not leave old data that pass for new ones.
  SaveDirtyProgressions();
  _version = current;
  _dataCache->SetStringInFile(VERSION_KEY, _version, false);
}

void GameProgression::LoadOrSetAside(AGameProgression& progression, bool isOfThisVersion) {
  const std::string name = progression.SaveName();
  const std::string data = _dataCache->GetStringFromFile(name, "{}");
  try {
    progression.Load(data);
    if (isOfThisVersion) return;
    progression.Migrate(data);
    // Marks it dirty, so that the SaveDirtyProgressions in Load stores the migrated form.
    progression.Save();
  } catch (const engine::Error& error) {
    // The time in the key keeps several damaged texts of one save apart.
    const std::string aside = engine::Format("{0}.damaged.{1}", name, DataCacheLocal::GetTimeStamp());
    ZelLog::Error(kEmitter, engine::Format("The save {0} can't be read and begins anew. Its text is kept as {1}. {2}",
                                           name, aside, error.Message()));
    _dataCache->SetStringInFile(aside, data, false);
    _dataCache->Save();  // before anything takes its place
    // Reset also marks the save dirty, so Load then writes the fresh state over the unreadable
    // text and the next start reads it without an error.
    progression.Reset();
  }
}

void GameProgression::Write(AGameProgression& progression) {
  // The mark stays on a save that is skipped here. Inside a SavedTogether even locked saves are
  // written.
  if (progression.IsLocked() && !SavedTogether::IsAny()) return;
  try {
    _dataCache->SetStringInFile(progression.SaveName(), progression.GetSerializedData(), false);
  } catch (const engine::Error& error) {  // the others are written all the same
    ZelLog::Error(kEmitter, engine::Format("Failed to save {0}. {1}", progression.SaveName(), error.Message()));
  }
}

void GameProgression::SaveDirtyProgressions() {
  if (_isHeld) return;
  for (const auto& progression : _progressions) {
    if (progression->IsDirty()) Write(*progression);
  }
}

void GameProgression::SaveProgressions() {
  if (_isHeld) return;
  // Regardless of the mark, so that changes for which nobody called Save are stored as well.
  for (const auto& progression : _progressions) Write(*progression);
  _dataCache->SaveAndUpload().Forget();
}

void GameProgression::LockSaves() {
  // Has to come before the locks, since Write passes over locked saves.
  SaveDirtyProgressions();
  for (const auto& progression : _progressions) progression->LockSaves();
}

void GameProgression::UnlockSaves() {
  // Unlocking marks each save dirty, so the next line writes them all at once, without waiting for
  // the timer.
  for (const auto& progression : _progressions) progression->UnlockSaves();
  SaveDirtyProgressions();
}

void GameProgression::Reset() {
  for (const auto& progression : _progressions) progression->Reset();
  SaveProgressions();
}

std::string GameProgression::GeneratePlayerSnapshot() {
  // The texts below come from the store, so marked changes must get there first. Changes without a
  // Save stay out.
  SaveDirtyProgressions();
  engine::JsonWriter json;
  json.BeginObject();
  json.Key(VERSION_KEY);
  json.Text(_version);
  for (const auto& progression : _progressions) {
    json.Key(progression->SaveName());
    // Each save goes in as a text and not as a nested object, such as "Lessons":"{\"done\":4}".
    // Loading a snapshot accepts only texts for that reason.
    json.Text(_dataCache->GetStringFromFile(progression->SaveName(), "{}"));
  }
  json.EndObject();
  return json.TakeResult();
}

void GameProgression::LoadFromPlayerSnapshot(const std::string& data) {
  // The whole snapshot is parsed before anything is stored, so a cut one throws and leaves the
  // stored saves alone.
  const engine::JsonDocument document(data);
  if (!document.Root().IsObject()) throw engine::FormatError("The snapshot holds no saves.");
  for (const engine::JsonValue value : document.Root()) {
    const std::string_view key = value.Key();
    // Other keys of the store can't be set through a snapshot. A save that the snapshot lacks
    // keeps its stored text.
    const bool isOurs = key == VERSION_KEY || std::ranges::any_of(_progressions, [&](const auto& progression) {
                          return progression->SaveName() == key;
                        });
    if (isOurs && value.IsText()) {
      _dataCache->SetStringInFile(key, value.TextOr(""), false);
    } else {
      ZelLog::Error(kEmitter, engine::Format("The snapshot's {0} is no save and is left out.", key));
    }
  }
  // The service's timer, focus and quit handlers all go through the two writers that this stops.
  Hold();
  _dataCache->SaveAndUpload().Forget();
}

}  // namespace vantor
