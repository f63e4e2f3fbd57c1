/*
 * Keeps how far each tutorial has come in a list of entries, which is what gets saved, with a map
 * from each id to its place in that list. The map is no described field, so it is built again
 * after each load, and the two must change together. Places stay right because entries are
 * appended or cleared as a whole, never removed singly.
 */
#include "screens/tutorials/TutorialProgression.h"

#include "engine/types/Describe.h"

namespace vantor {

void ProgressionDataEntry::Describe(engine::TypeBuilder& type) {
  type.Class<ProgressionDataEntry>("Zelkor.Tutorial.ProgressionDataEntry")
      .Field("tutorialId", &ProgressionDataEntry::tutorialId)
      .Field("lastStepDone", &ProgressionDataEntry::lastStepDone)
      .Field("tutorialCompleted", &ProgressionDataEntry::tutorialCompleted);
}

void TutorialProgression::Describe(engine::TypeBuilder& type) {
  type.Class<TutorialProgression>("Zelkor.Tutorial.TutorialProgression")
      .Base<AGameProgression>()
      .Field("entries", &TutorialProgression::entries);
}

void TutorialProgression::LoadData(const std::string& data) {
  AGameProgression::LoadData(data);
  InitializeMap();
}

void TutorialProgression::InitializeMap() {
  _map.clear();
  // Of two entries with one id the first wins; the later one stays in the list, but no lookup
  // reaches it.
  for (size_t i = 0; i < entries.size(); ++i) _map.try_emplace(entries[i].tutorialId, i);
}

void TutorialProgression::ResetData() {
  // Unlike ResetProgression, this drops the entries themselves and doesn't save.
  entries.clear();
  _map.clear();
}

void TutorialProgression::AddTutorialToProgression(const std::string& tutorialId) {
  // The size is the place the new entry is about to get: with two entries stored, the third is
  // mapped to 2 and pushed there. A known id returns before the save.
  if (!_map.try_emplace(tutorialId, entries.size()).second) return;
  entries.push_back({.tutorialId = tutorialId});
  Save();
}

const ProgressionDataEntry* TutorialProgression::GetTutorialProgression(const std::string& tutorialId) const {
  const auto found = _map.find(tutorialId);
  // The pointer leads into the vector, so it holds only until an entry is added or the list is
  // cleared or loaded.
  return found != _map.end() ? &entries[found->second] : nullptr;
}

int TutorialProgression::GetLastCompletedStepFromTutorialId(const std::string& tutorialId) const {
  const ProgressionDataEntry* entry = GetTutorialProgression(tutorialId);
  return entry != nullptr ? entry->lastStepDone : -1;
}

bool TutorialProgression::IsTutorialCompleted(const std::string& tutorialId) const {
  const ProgressionDataEntry* entry = GetTutorialProgression(tutorialId);
  return entry != nullptr && entry->tutorialCompleted;
}

std::vector<std::string> TutorialProgression::GetCompletedTutorials() const {
  std::vector<std::string> ids;
  for (const ProgressionDataEntry& entry : entries) {
    if (entry.tutorialCompleted) ids.push_back(entry.tutorialId);
  }
  return ids;
}

void TutorialProgression::SaveTutorialProgression(const std::string& tutorialId, int stepDone,
                                                  bool isLastTutorialStep) {
  AddTutorialToProgression(tutorialId);  // a reset of all saves may have taken it away
  ProgressionDataEntry& entry = entries[_map.at(tutorialId)];
  // Both values replace the stored ones without a comparison, so a lower step or a false flag
  // takes progress back.
  entry.lastStepDone = stepDone;
  entry.tutorialCompleted = isLastTutorialStep;
  Save();
}

void TutorialProgression::ResetProgression() {
  // The new entry is built with a copy of the id before it is assigned, so the id survives while
  // the rest returns to -1 and false. No place moves, and the map stays right.
  for (ProgressionDataEntry& entry : entries) entry = {.tutorialId = entry.tutorialId};
  Save();
}

}  // namespace vantor
