/*
 * Runs the page between two runs, from its activation to the change of scene. Activation connects
 * the play button, each frame measures how long the page has been in view without loading, and a
 * tap leaves for the run once that time is long enough. The helper also picks the page that suits
 * the player's stage.
 */
#include "meta/station/MainPages.h"

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "progress/chapters/StagesService.h"
#include "screens/stages/StageSequenceView.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/components/ButtonView.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"

namespace vantor {

void AMainPageView::Describe(engine::TypeBuilder& type) {
  type.Class<AMainPageView>("Game.Meta.MainPage.AMainPageView")
      .Base<IPage>()
      .Field("_playButton", &AMainPageView::_playButton)
      .Option("Required")
      .Field("_stageButtonHolder", &AMainPageView::_stageButtonHolder)
      .Option("Required");
}
void MainChapterPageView::Describe(engine::TypeBuilder& type) {
  type.Class<MainChapterPageView>("Game.Meta.MainPage.MainChapterPageView").Base<AMainPageView>();
}
void MainProgressPageView::Describe(engine::TypeBuilder& type) {
  type.Class<MainProgressPageView>("Game.Meta.MainPage.MainProgressPageView").Base<AMainPageView>();
}

engine::Task<bool> AMainPageView::Activate() {
  co_await IPage::Activate();
  // Connected after the base activation has ended, so a click during it doesn't reach Play.
  Listen(_playButton->OnClick, this, &AMainPageView::Play);
  _stageButtonHolder->Initialize();
  GetService<EventDispatcherService>()->Raise(AnalyticsPerformanceContextChangeEvent{"MainPage"});
  co_return true;
}

void AMainPageView::OnFrame() {
  const auto loading = TryGetService<LoadingService>();
  // A frame with loading, or without the service, puts the count back to 0, so time behind a
  // loading screen isn't counted.
  _secondsInView = loading && !loading->IsLoading() ? _secondsInView + engine::Time().unscaledDelta : 0;
}

// A tap that was meant for the last run's end doesn't begin the next one.
void AMainPageView::Play() {
  if (_secondsInView >= 0.4f) MainPageHelper::LeaveForRun(uiService).Forget();
}

// The page stays until the run's scene covers it. When that can't be had, the station comes back.
engine::Task<> MainPageHelper::LeaveForRun(engine::Ref<UIService> ui) {
  const auto loading = GetService<LoadingService>();
  const engine::Task<bool> leaving = loading->SwitchScene("GameplayScene");
  // Waits for the end without throwing, so that a failure can first be answered by loading the
  // station again.
  co_await engine::Settled(leaving);
  // This is settled as well, so that a failure on the way back doesn't take the place of the first
  // one.
  if (leaving.IsFaulted()) co_await engine::Settled(loading->SwitchScene("MetaScene"));
  // Awaited again for its result: a failure goes on to the caller from here, and false leaves the
  // page where it is.
  if (co_await leaving) co_await ui->HidePageAsync();
}

engine::Task<> MainPageHelper::SetSuitablePageAsync(engine::Ref<UIService> ui, engine::Ref<StagesService> stages) {
  // The index counts from 0 within the chapter: 0 gives the chapter page, 1 and above the progress
  // page.
  if (stages->GetCurrentStageLocalIndex(EStageVisibility::Actual) == 0) {
    co_await ui->SetPageAsync<MainChapterPageView>(engine::New<MainChapterPageConfig>());
  } else {
    co_await ui->SetPageAsync<MainProgressPageView>(engine::New<MainProgressPageConfig>());
  }
}

}  // namespace vantor
