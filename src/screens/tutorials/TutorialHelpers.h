#pragma once

#include "engine/content/DataAsset.h"
#include "entities/simulation/SimulationService.h"

namespace vantor {

class TutorialService;

// The run stands still while its object is on.
class TutorialPauseTokenView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override { _pauseToken.emplace(_simulationService->Pause()); }
  void OnDisable() override { _pauseToken.reset(); }

 private:
  std::optional<TokenHold> _pauseToken;
  CachedService<SimulationService> _simulationService;
};

// The night around what a tutorial shows. Over a run it is lighter.
class TutorialShade : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  float _alphaInRun = 0.67f;
};

// Words that ask for a touch which a tutorial keeps away: they are gone while one runs.
class HiddenInTutorials : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;
};

// For developers: begins a tutorial, whatever runs.
class TutorialDebugShortcutsSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  void StartTutorial(const std::string& tutorialName);

 private:
  std::vector<std::string> _tutorials;  // to choose from
  CachedService<TutorialService> _tutorialService;
};

}  // namespace vantor
