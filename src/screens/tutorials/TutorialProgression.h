#pragma once

#include <map>
#include <vector>

#include "player/saves/AGameProgression.h"

namespace vantor {

// How far the player has come in one tutorial.
struct ProgressionDataEntry {
  static void Describe(engine::TypeBuilder& type);
  std::string tutorialId;
  int lastStepDone = -1;  // its place in the tutorial; -1 for none
  bool tutorialCompleted = false;
};

// The save of all tutorials.
class TutorialProgression : public AGameProgression {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string SaveName() const override { return "Tutorial"; }
  void LoadData(const std::string& data) override;
  void ResetData() override;

  void AddTutorialToProgression(const std::string& tutorialId);  // one that is there stays as it is
  const ProgressionDataEntry* GetTutorialProgression(const std::string& tutorialId) const;
  int GetLastCompletedStepFromTutorialId(const std::string& tutorialId) const;
  bool IsTutorialCompleted(const std::string& tutorialId) const;
  std::vector<std::string> GetCompletedTutorials() const;
  void SaveTutorialProgression(const std::string& tutorialId, int stepDone, bool isLastTutorialStep);
  void ResetProgression();

 private:
  void InitializeMap();
  std::vector<ProgressionDataEntry> entries;
  std::map<std::string, size_t> _map;  // their places by their tutorials
};

}  // namespace vantor
