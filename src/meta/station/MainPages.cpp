#include "meta/station/MainPages.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/scenes/ScenesService.h"
#include "progress/chapters/StagesService.h"
#include "screens/stages/StageSequenceView.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/components/ButtonView.h"
#include "ui/components/InputBlockerService.h"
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
  _isLeaving = false;
  Listen(_playButton->OnClick, this, &AMainPageView::Play);
  _stageButtonHolder->Initialize();
  GetService<EventDispatcherService>()->Raise(AnalyticsPerformanceContextChangeEvent{"MainPage"});
  co_return true;
}

void AMainPageView::Play() {
  if (!std::exchange(_isLeaving, true)) LeaveForRun(uiService).Forget();
}

// The page stays until the run's scene covers it, and outlives the scene that opened it.
engine::Task<> AMainPageView::LeaveForRun(engine::Ref<UIService> ui) {
  const TokenHold loading(GetService<LoadingService>()->ShowLoading()),
      noInput(GetService<InputBlockerService>()->Block());
  co_await GetService<ScenesService>()->LoadScene("GameplayScene", false, true);
  co_await ui->HidePageAsync();
}

engine::Task<> MainPageHelper::SetSuitablePageAsync(engine::Ref<UIService> ui, engine::Ref<StagesService> stages) {
  if (stages->GetCurrentStageLocalIndex(EStageVisibility::Actual) == 0) {
    co_await ui->SetPageAsync<MainChapterPageView>(engine::New<MainChapterPageConfig>());
  } else {
    co_await ui->SetPageAsync<MainProgressPageView>(engine::New<MainProgressPageConfig>());
  }
}

}  // namespace vantor
