/*
 * Saves the data cache as text files in the data folder, lists them and loads one back. An index
 * file holds the names joined by a separator, and _snapshotNames is the same list in memory;
 * saving, deleting and loading write the index once the list is settled. On waking, the list is
 * made from the snapshots shipped as content and then from the index. Restoring a snapshot and
 * deleting the account both lead to a restart of the game.
 */
#include "devtools/snapshots/DataCacheDebug.h"

#include <algorithm>

#include "core/values/StringExtensions.h"
#include "engine/base/LogConsole.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"
#include "player/store/DataCache.h"

namespace vantor {

namespace {

constexpr const char* kIndex = "DataCacheSnapshotSaves";
constexpr const char* kSeparator = ":";
constexpr const char* kNextName = "NewSnapshotName";
constexpr const char* kShipped = "DataCache/";
// The limit counts the name without its ending: 200 characters pass, 201 don't.
constexpr size_t kLongestName = 200;  // files can't have much longer ones

std::filesystem::path FileOf(const std::string& name) {
  return engine::Application::Current().DataFolder() / (name + ".txt");
}
std::filesystem::path Index() { return FileOf(kIndex); }

// A name is part of a path and of a list, whose own file it mustn't take.
bool IsValidName(std::string_view name) {
  // Separators of paths would lead out of the data folder, and a colon would split the list. The
  // length 5 is given to the view because the last forbidden character is a zero, at which a plain
  // literal would end.
  return !name.empty() && name.size() <= kLongestName && name != kIndex &&
         name.find_first_of(std::string_view("/:\\\n\0", 5)) == name.npos;
}

std::vector<std::string> NamesIn(std::string_view list) {
  std::vector<std::string> names;
  // The last name has no separator behind it: end becomes npos, substr takes the rest, and the
  // loop stops. "a::b" gives a and b, as the empty name between them isn't valid; an empty list
  // gives no names.
  for (size_t begin = 0, end = 0; end != list.npos; begin = end + 1) {
    end = list.find(kSeparator, begin);
    const std::string_view name = list.substr(begin, end - begin);
    if (IsValidName(name)) names.emplace_back(name);
  }
  return names;
}

// None when the content has no such text.
engine::Ptr<engine::TextAsset> Shipped(const std::string& name) {
  // Asks whether the text exists before loading it, so a missing one is an ordinary answer for the
  // callers.
  engine::Content& content = engine::Content::Current();
  return content.Exists(kShipped + name) ? content.Load<engine::TextAsset>(kShipped + name) : nullptr;
}

}  // namespace

// The option GetDropdownValues refers to the operation GetSnapshots by its text, so both strings
// have to change together. The field names are looked up by text as well, with the spelling they
// have here.
void DataCacheDebug::Describe(engine::TypeBuilder& type) {
  type.Class<DataCacheDebug>("Zelkor.DataCacheNS.DataCacheDebug")
      .Base<Component>()
      .Option("ExposeClass")
      .Field("NewSnapshotName", &DataCacheDebug::NewSnapshotName)
      .Option("ExposeField")
      .Option("AutoUpdateFrames", 1)  // each snapshot brings the name of the next one
      .Field("SelectedSnapsot", &DataCacheDebug::SelectedSnapsot)
      .Option("ExposeField")
      .Option("GetDropdownValues", "GetSnapshots")
      .Operation("GetSnapshots", &DataCacheDebug::GetSnapshots)
      .Operation("SaveSnapshot", &DataCacheDebug::SaveSnapshot)
      .Option("ExposeMethod")
      .Operation("RestoreSelectedSnapshot", &DataCacheDebug::RestoreSelectedSnapshot)
      .Option("ExposeMethod")
      .Option("AutoCloseEditor")
      .Operation("DeleteSelectedSnapshot", &DataCacheDebug::DeleteSelectedSnapshot)
      .Option("ExposeMethod")
      .Operation("RefreshSavedSnapshots", &DataCacheDebug::RefreshSavedSnapshots)
      .Option("ExposeMethod")
      .Operation("ResetSavedSnapshots", &DataCacheDebug::ResetSavedSnapshots)
      .Option("ExposeMethod")
      .Operation("DeleteCurrentAccountAndRestart", &DataCacheDebug::DeleteCurrentAccountAndRestart)
      .Option("ExposeMethod")
      .Option("AutoCloseEditor");
}

// --- the list ---

void DataCacheDebug::List(const std::string& name) {
  // Keeps each name once, at its first place. It doesn't write the index; the callers do that when
  // they are done.
  if (std::ranges::find(_snapshotNames, name) == _snapshotNames.end()) _snapshotNames.push_back(name);
}
void DataCacheDebug::WriteIndex() const { engine::WriteFile(Index(), Joined(_snapshotNames, kSeparator)); }

// Builds the list anew. Forced, it overwrites the files of shipped snapshots and leaves the index
// unread, so only shipped names are listed. Otherwise files that exist keep their text, and names
// from the index follow the shipped ones.
void DataCacheDebug::LoadSavedSnapshots(bool forced) {
  _snapshotNames.clear();
  if (const auto names = Shipped("SaveNamesFile")) {
    for (const std::string& name : NamesIn(names->text)) {
      const auto snapshot = Shipped(name);
      if (!snapshot) continue;
      // A shipped snapshot is copied to the data folder, since restoring reads only from there.
      // One that was deleted is written again at the next load.
      if (forced || !std::filesystem::exists(FileOf(name))) engine::WriteFile(FileOf(name), snapshot->text);
      List(name);
    }
  }
  if (const auto index = forced ? std::nullopt : engine::ReadText(Index())) {
    for (const std::string& name : NamesIn(*index)) {
      // A name whose file has gone is dropped here, and WriteIndex below then removes it from the
      // index too.
      if (std::filesystem::exists(FileOf(name))) List(name);
    }
  }
  WriteIndex();
}

void DataCacheDebug::RefreshSavedSnapshots() { LoadSavedSnapshots(true); }
void DataCacheDebug::ResetSavedSnapshots() {
  // With the index gone, the unforced load starts from the shipped names but, unlike a refresh,
  // leaves their existing files as they are.
  std::filesystem::remove(Index());
  LoadSavedSnapshots(false);
}

// --- one snapshot ---

void DataCacheDebug::SaveSnapshot() {
  if (!IsValidName(NewSnapshotName)) {
    return engine::LogError("No snapshot can be called '" + NewSnapshotName + "'");
  }
  // Saving under a name already in use replaces that file, while the list still has the name once.
  engine::WriteFile(FileOf(NewSnapshotName), _dataCache->GetSnapshot());
  List(NewSnapshotName);
  NewSnapshotName = kNextName;
  // Each round appends its number to the name already grown: if NewSnapshotName and
  // NewSnapshotName1 are taken, the next is NewSnapshotName12. The loop ends at the first name not
  // in the list.
  for (int i = 1; std::ranges::find(_snapshotNames, NewSnapshotName) != _snapshotNames.end(); ++i) {
    NewSnapshotName += std::to_string(i);
  }
  WriteIndex();
}

void DataCacheDebug::RestoreSelectedSnapshot() {
  const auto file = FileOf(SelectedSnapsot);
  // An invalid name is never read; its path only serves the message. The name needn't be in the
  // list, a file is enough.
  const auto snapshot = IsValidName(SelectedSnapsot) ? engine::ReadText(file) : std::nullopt;
  if (!snapshot) return engine::LogError("Snapshot file not found at " + file.string());
  // The data must be in the cache before the restart, so that the game starts from them.
  _dataCache->ForceReloadFromSnapshot(*snapshot);
  ScenesCommands::RestartGame();
}

void DataCacheDebug::DeleteSelectedSnapshot() {
  // Only a name from the list gets past this line, and the list takes only valid names, so the
  // path below stays within the data folder.
  if (std::erase(_snapshotNames, SelectedSnapsot) == 0) return;
  std::filesystem::remove(FileOf(SelectedSnapsot));
  WriteIndex();
}

// --- the account ---

void DataCacheDebug::DeleteCurrentAccountAndRestart() { StartRoutine(&DataCacheDebug::DeleteAccount).Forget(); }

engine::Task<> DataCacheDebug::DeleteAccount() {
  // A failed deletion ends here without a restart, and the running game goes on with its account.
  if (!co_await _dataCache->DeleteCurrentAccount(false)) {
    co_return engine::LogError("The account is still there: its server didn't answer");
  }
  ScenesCommands::RestartGame();
}

}  // namespace vantor
