#pragma once

#include "framework/events/EventSubscriptions.h"
#include "framework/managers/Managers.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

class AUIView;
class IToken;
class StageGeneratorView;
struct LevelReloadingRequested;

// Makes a run of the loaded scene: pools, level, weather, train, and the player's first choices. The screen is covered
// until all is there, and the simulation stands still until the run begins.
class GameplaySceneLogic : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Task<> InitializeScene();
  engine::Task<> PrepareRun();
  void OnLevelReloadingRequested(const LevelReloadingRequested&);
  engine::Task<> ReloadLevel();

  engine::Ref<StageGeneratorView> _stageGeneratorView;
  engine::Ref<AUIView> _gameplayHud;
  engine::Ptr<IToken> _loadingToken;
  DefaultEventSubscriptions _subscriptions;
  MissionTracker _missionTracker{MissionTypes::PlayXStages};
  bool _isInitializing = false;
};

}  // namespace vantor
