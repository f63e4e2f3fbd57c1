/*
 * Opens the page between two runs and leads from there into the next run. MetaSceneLogic::Open
 * prepares the surroundings and the weather, and then sets the page. On the page, the play button
 * calls Play, which starts LeaveForRun to load the gameplay scene and hide the page. Loading
 * tokens in locals last as long as the coroutine that holds them.
 */
#include "app/scenes/MetaPage.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesService.h"
#include "screens/stages/StageSequenceView.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/InputBlockerService.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"
#include "world/biomes/BiomeService.h"
#include "world/biomes/LevelWeatherManager.h"

namespace vantor {

void MetaPage::Describe(engine::TypeBuilder& type) {
  type.Class<MetaPage>()
      .Base<IPage>()
      .Field("_stages", &MetaPage::_stages)
      .Option("Required")
      .Field("_playButton", &MetaPage::_playButton)
      .Option("Required");
}

engine::Task<bool> MetaPage::Activate() {
  co_await IPage::Activate();
  _isLeaving = false;
  _stages->Initialize();
  Listen(_playButton->OnClick, this, &MetaPage::Play);
  co_return true;
}

void MetaPage::Play() {
  // The exchange returns the old value: a first tap gets false and leaves, a second gets true and
  // does nothing.
  if (!std::exchange(_isLeaving, true)) LeaveForRun(uiService).Forget();
}

// The page stays until the run's scene covers it, and outlives the scene that opened it.
engine::Task<> MetaPage::LeaveForRun(engine::Ref<UIService> ui) {
  // Reads no member: the function is static and is handed the UI service, so it doesn't depend on
  // the page object.
  const TokenHold noInput(GetService<InputBlockerService>()->Block()),
      loading(GetService<LoadingService>()->ShowLoading());
  co_await GetService<ScenesService>()->LoadScene("GameplayScene", false, true);
  co_await ui->HidePageAsync();
}

void MetaSceneLogic::Describe(engine::TypeBuilder& type) {
  type.Class<MetaSceneLogic>()
      .Base<Component>()
      .Field("_environment", &MetaSceneLogic::_environment)
      .Option("Required");
}

// The context comes last: popups that wait for it lie over the page.
engine::Task<> MetaSceneLogic::Open() {
  // Let go when Open ends, so after the context is set, or earlier if a step throws.
  const TokenHold loading(GetService<LoadingService>()->ShowLoading());
  std::vector<engine::TaskBase> steps{BiomeHelper::InitBiomeAsync(_environment)};
  // Weather is optional; without its manager the biome is the one step to wait for.
  if (const auto weather = GetService<ManagersLocatorService>()->TryGet<LevelWeatherManager>()) {
    steps.push_back(weather->SetStageConfigAsync(true));
  }
  co_await engine::WhenAll(std::move(steps));
  co_await GetService<UIService>()->SetPageAsync(engine::New<MetaPageConfig>());
  GetService<GameContextService>()->SetContext(EGameContext::META);
}

}  // namespace vantor
