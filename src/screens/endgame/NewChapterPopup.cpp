/*
 * Presents the chapter reached and its gift while the simulation is paused. Activate fills the
 * popup from its config and takes a pause token, which Deactivate gives back. The continue button
 * closes the popup and sets the train road context. Once hiding has ended, the stage is marked as
 * shown and the switch to the meta scene begins.
 */
#include "screens/endgame/NewChapterPopup.h"

#include "configuration/game/GameConfigDTO.h"
#include "core/services/GetService.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "framework/events/EventDispatcherService.h"
#include "progress/chapters/StagesService.h"
#include "screens/rewards/RewardView.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/buttons/GameButton.h"
#include "ui/context/GameContextService.h"
#include "ui/images/AddressableImage.h"
#include "ui/loading/LoadingService.h"

namespace vantor {

void NewChapterPopup::Describe(engine::TypeBuilder& type) {
  type.Class<NewChapterPopup>("Zelkor.UI.NewChapterPopup")
      .Base<IPopup>()
      .Field("_chapterNameText", &NewChapterPopup::_chapterNameText)
      .Option("Required")
      .Field("_chapterSubtitleText", &NewChapterPopup::_chapterSubtitleText)
      .Option("Required")
      .Field("_chapterPreview", &NewChapterPopup::_chapterPreview)
      .Option("Required")
      .Field("_rewardsContainer", &NewChapterPopup::_rewardsContainer)
      .Option("Required")
      .Field("_rewardsView", &NewChapterPopup::_rewardsView)
      .Option("Required")
      .Field("_continueButton", &NewChapterPopup::_continueButton)
      .Option("Required");
}

engine::Task<bool> NewChapterPopup::Activate() {
  co_await GameAnimatedPopupView::Activate();
  // Comes after the base class has finished activating. The token has to be kept, since Deactivate
  // needs it to end this pause.
  _pauseToken = _simulationService->Pause();
  Listen(_continueButton->OnClick, this, &NewChapterPopup::OnContinueButtonClicked);
  _eventDispatcherService->Raise(AnalyticsPerformanceContextChangeEvent{"NewChapterPage"});
  ShowChapter();
  InitRewards();
  co_return true;
}

void NewChapterPopup::ShowChapter() {
  _chapterNameText->SetText(config->chapter->name);
  _chapterSubtitleText->SetText(config->chapter->subtitle);
  _chapterPreview->SetSprite(config->chapter->previewId);
}

void NewChapterPopup::InitRewards() {
  // An empty gift hides the container, so that no empty frame is left standing under the chapter.
  _rewardsContainer->SetActive(!config->gift.IsEmpty());
  _rewardsView->SetReward(config->gift);
}

void NewChapterPopup::Deactivate() {
  // The field is emptied before the token is disposed of, so a call before Activate has paused, or
  // a second one, does nothing.
  if (_pauseToken) std::exchange(_pauseToken, {})->Dispose();
}

// Not in Deactivate, which also comes before the popup is shown. The gift doesn't wait for the next look at the
// station.
void NewChapterPopup::OnHideEnded() {
  GetService<StagesService>()->MarkActualStageAsShown();
  // Not awaited: the stage has already been marked by then, whatever becomes of the switch.
  GetService<LoadingService>()->SwitchScene("MetaScene").Forget();
}

void NewChapterPopup::OnContinueButtonClicked() {
  Close();
  GetService<GameContextService>()->SetContext(EGameContext::TRAIN_ROAD);
}

}  // namespace vantor
