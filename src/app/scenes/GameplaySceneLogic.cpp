/*
 * Prepares a run when its scene starts, and loads the level again on request. OnWake takes a
 * loading token, and InitializeScene, begun in OnStart, lets PrepareRun do the work and gives the
 * token back however that ends. A LevelReloadingRequested event leads to ReloadLevel, which loads
 * just the level. Both ways set _isInitializing, and a request that comes while it is set is
 * dropped with a warning.
 */
#include "app/scenes/GameplaySceneLogic.h"

#include "app/road/PersistentSceneLogic.h"
#include "assets/pools/ObjectPoolingManager.h"
#include "core/services/GetService.h"
#include "engine/base/LogConsole.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "screens/hud/GameplayHudConfig.h"
#include "screens/stages/StageInfoPopupConfig.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"
#include "world/biomes/LevelWeatherManager.h"
#include "world/gameplay/GameplayService.h"
#include "world/level/LevelEvents.h"
#include "world/level/StageGeneratorView.h"

namespace vantor {

namespace {

// Hands back the flag it was given, with a warning if that is true. Setting the flag is up to the
// callers.
bool IsBusy(bool isInitializing) {
  if (isInitializing) engine::LogWarning("GameplaySceneLogic is already initializing");
  return isInitializing;
}

}  // namespace

void GameplaySceneLogic::Describe(engine::TypeBuilder& type) {
  type.Class<GameplaySceneLogic>("ScenesLogic.GameplaySceneLogic")
      .Base<Component>()
      .Field("_stageGeneratorView", &GameplaySceneLogic::_stageGeneratorView)
      .Option("Required");
}

void GameplaySceneLogic::OnWake() {
  _loadingToken = GetService<LoadingService>()->ShowLoading();
  _subscriptions.Subscribe(this, &GameplaySceneLogic::OnLevelReloadingRequested);
}

void GameplaySceneLogic::OnStart() { StartRoutine(&GameplaySceneLogic::InitializeScene).Forget(); }

void GameplaySceneLogic::OnDestroy() {
  // Comes first, so that no reload request reaches an object that is being taken down.
  _subscriptions.Clear();
  if (_loadingToken) _loadingToken->Dispose();  // a scene may go before it has begun
  const auto ui = TryGetService<UIService>();   // gone when the game begins anew
  if (_gameplayHud && ui) ui->HideHUD(_gameplayHud);
}

engine::Task<> GameplaySceneLogic::InitializeScene() {
  if (IsBusy(_isInitializing)) co_return;
  _isInitializing = true;
  // The task is kept because it is awaited twice. Settled waits for its end without throwing, so
  // the token and the flag are dealt with after a failure too; the second await then brings the
  // error out.
  const engine::Task<> run = StartRoutine(&GameplaySceneLogic::PrepareRun);
  co_await engine::Settled(run);
  // Leaves the member empty, so that OnDestroy doesn't dispose of the same token again.
  std::exchange(_loadingToken, {})->Dispose();
  _isInitializing = false;
  try {
    co_await run;
  } catch (...) {
    if (const auto road = engine::SceneWorld::Current().FindFirst<PersistentSceneLogic>()) road->OnGameFailed();
    throw;
  }
  // A failed preparation has thrown before this line and adds no progress.
  _missionTracker.AddProgress(1);
}

engine::Task<> GameplaySceneLogic::PrepareRun() {
  const auto gameplay = GetService<GameplayService>();
  const auto ui = GetService<UIService>();
  gameplay->BeforeLevelLoad();
  _gameplayHud = co_await ui->ShowHUDAsync(engine::New<GameplayHudConfig>());
  // Held by a local, so the pause lasts until this coroutine ends, whether it finishes or throws.
  const TokenHold pause(GetService<SimulationService>()->Pause());

  const auto managers = GetService<ManagersLocatorService>();
  // No order is set among these steps, but the player is spawned after the whole list is done.
  // Weather joins it where a manager for it exists.
  std::vector<engine::TaskBase> steps{managers->Get<ObjectPoolingManager>()->InitializePools(),
                                      _stageGeneratorView->LoadLevel()};
  if (const auto weather = managers->TryGet<LevelWeatherManager>()) steps.push_back(weather->SetStageConfigAsync(true));
  co_await engine::WhenAll(std::move(steps));

  gameplay->SpawnPlayer();
  co_await ui->ShowHUDAsync(engine::New<StageInfoPopupConfig>());
  gameplay->StartGameplay();
  gameplay->ShowInitialUpgrades();
  GetService<GameContextService>()->SetContext(EGameContext::GAMEPLAY);
}

void GameplaySceneLogic::OnLevelReloadingRequested(const LevelReloadingRequested&) {
  if (!IsBusy(_isInitializing)) StartRoutine(&GameplaySceneLogic::ReloadLevel).Forget();
}

engine::Task<> GameplaySceneLogic::ReloadLevel() {
  _isInitializing = true;
  const engine::Task<> loading = _stageGeneratorView->LoadLevel();
  co_await engine::Settled(loading);
  // Cleared before the error can come out, or one failed load would block later reloads.
  _isInitializing = false;
  co_await loading;
}

}  // namespace vantor
