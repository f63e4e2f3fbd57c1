/*
 * Opens the station behind a loading screen. OnWake takes the loading token and picks one of two
 * views, and Open then runs the loading of the level and of the HUD as two routines. The token
 * goes back when they have ended, with or without an error, but the context becomes META only if
 * both succeeded. The HUDs are kept in members, so that OnDestroy can hide them.
 */
#include "app/scenes/MetaSceneLogic.h"

#include "core/services/GetService.h"
#include "engine/base/LogConsole.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "meta/settings/SettingsService.h"
#include "meta/station/MainPages.h"
#include "meta/station/MetaHuds.h"
#include "progress/chapters/StagesService.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"
#include "world/biomes/LevelWeatherManager.h"
#include "world/level/StageGeneratorView.h"

namespace vantor {

void MetaSceneLogic::Describe(engine::TypeBuilder& type) {
  type.Class<MetaSceneLogic>("ScenesLogic.MetaSceneLogic")
      .Base<Component>()
      .Field("_stageGeneratorView", &MetaSceneLogic::_stageGeneratorView)
      .Option("Required")
      .Field("_chapterView", &MetaSceneLogic::_chapterView)
      .Option("Required")
      .Field("_progressView", &MetaSceneLogic::_progressView)
      .Option("Required");
}

void MetaSceneLogic::OnWake() {
  _loadingToken = GetService<LoadingService>()->ShowLoading();
  // Exactly one of the two views is active. LoadHudAsync asks the same question to choose between
  // the bottom bar and a page.
  const bool isFirst = GetService<StagesService>()->IsFirstStageInChapter();
  _chapterView->SetActive(isFirst);
  _progressView->SetActive(!isFirst);
}

void MetaSceneLogic::OnDestroy() {
  if (_loadingToken) _loadingToken->Dispose();  // a scene may go before it is open
  const auto ui = TryGetService<UIService>();   // gone when the game begins anew
  if (!ui) return;
  // Either may be empty: _metaBotHud isn't set on the way through a chapter, and a scene that goes
  // early may have shown neither.
  for (const auto& hud : {_metaTopHud, _metaBotHud}) {
    if (hud) ui->HideHUD(hud);
  }
}

// The context comes last: popups that wait for it lie over the page.
engine::Task<> MetaSceneLogic::Open() {
  if (const auto settings = GetService<SettingsService>()) settings->SetInitialValues();
  engine::LogInfo("Current graphics API: OpenGL ES");
  // Both routines are started before either is awaited, so neither has to wait for the other's
  // end.
  const engine::Task<> level = StartRoutine(&MetaSceneLogic::LoadLevelAsync);
  const engine::Task<> hud = StartRoutine(&MetaSceneLogic::LoadHudAsync);
  // Settled doesn't throw, so the screen is uncovered after a failure as well. The second WhenAll
  // then throws the error, and the context isn't set.
  co_await engine::Settled(engine::WhenAll({level, hud}));
  // Empties the member, so that OnDestroy finds no token to dispose of a second time.
  std::exchange(_loadingToken, {})->Dispose();
  co_await engine::WhenAll({level, hud});
  GetService<GameContextService>()->SetContext(EGameContext::META);
}

engine::Task<> MetaSceneLogic::LoadLevelAsync() {
  // The list holds one step, or two where there is a weather manager.
  std::vector<engine::TaskBase> steps{_stageGeneratorView->TryInitFakePreloadedLevelAsync()};
  if (const auto weather = GetService<ManagersLocatorService>()->TryGet<LevelWeatherManager>()) {
    steps.push_back(weather->SetStageConfigAsync(true));
  }
  co_await engine::WhenAll(std::move(steps));
}

// The bar opens a page by itself. On the way through a chapter there is none.
engine::Task<> MetaSceneLogic::LoadHudAsync() {
  const auto ui = GetService<UIService>();
  const auto stages = GetService<StagesService>();
  // Stored before the next step begins, so that OnDestroy can hide the top bar even if that step
  // fails.
  _metaTopHud = co_await ui->ShowHUDAsync(engine::New<MetaTopHudConfig>());
  if (stages->IsFirstStageInChapter()) {
    _metaBotHud = co_await ui->ShowHUDAsync(engine::New<MetaBotHudConfig>());
  } else {
    co_await MainPageHelper::SetSuitablePageAsync(ui, stages);
  }
}

}  // namespace vantor
