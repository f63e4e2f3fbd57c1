/*
 * Presents a won stage with its reward and lets an ad double it. Show picks the title for a
 * finished stage or a finished chapter, prepares the row of stages and sets the victory context.
 * When the ad has ended, OnAdEnded adds the reward once more to the player's state and shows the
 * doubled amount.
 */
#include "screens/endgame/VictoryGameSubPage.h"

#include "core/services/GetService.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "screens/stages/StageSequenceView.h"
#include "ui/buttons/ARewardedButtonAny.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/context/GameContextService.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {

void VictoryGameSubPage::Describe(engine::TypeBuilder& type) {
  type.Class<VictoryGameSubPage>("Zelkor.UI.VictoryGameSubPage")
      .Base<AEndGameSubPage>()
      .Field("_adDoubleRewardButton", &VictoryGameSubPage::_adDoubleRewardButton)
      .Option("Required")
      .Field("_adDoubleRewardFeedback", &VictoryGameSubPage::_adDoubleRewardFeedback)
      .Field("_stageButtonHolder", &VictoryGameSubPage::_stageButtonHolder)
      .Option("Required")
      .Field("_stageCompletedTitle", &VictoryGameSubPage::_stageCompletedTitle)
      .Field("_chapterCompletedTitle", &VictoryGameSubPage::_chapterCompletedTitle);
}

void VictoryGameSubPage::OnWake() {
  AEndGameSubPage::OnWake();
  _adDoubleRewardButton->Clicked.Add(this, &VictoryGameSubPage::OnAdClicked);
  _adDoubleRewardButton->AdEnded.Add(this, &VictoryGameSubPage::OnAdEnded);
}

void VictoryGameSubPage::Show() {
  AEndGameSubPage::Show();
  _rewardDoubled = false;
  // The service already stands at the next stage, so being first in a chapter means that the stage
  // just won was the last of the one before.
  const bool isChapterCompleted = GetService<StagesService>()->IsFirstStageInChapter();  // where a victory led
  if (_chapterCompletedTitle) _chapterCompletedTitle->SetActive(isChapterCompleted);
  if (_stageCompletedTitle) _stageCompletedTitle->SetActive(!isChapterCompleted);
  _stageButtonHolder->Initialize();
  GetService<GameContextService>()->SetContext(EGameContext::VICTORY);
}

void VictoryGameSubPage::OnAdClicked() {
  GetService<EventDispatcherService>()->Raise(RewardedButtonPressedAnalyticsEvent{"double-reward", "DoubleRewards"});
}

void VictoryGameSubPage::OnAdEnded(AD_STATUS status) {
  // Goes whatever the outcome, so a failed ad can't be tried again from here.
  _adDoubleRewardButton->Owner().SetActive(false);
  // The flag is set only after a success, since the first condition returns before the exchange. A
  // second success finds it set and adds nothing.
  if (status != AD_STATUS::SUCCEEDED || std::exchange(_rewardDoubled, true)) return;
  // The plain reward is passed on here, and twice as much to the display: for 50, the player state
  // gets 50 and SetReward 100.
  GetService<PlayerStateService>()->AddAdReward(_reward);
  SetReward(_reward * 2);
  if (_adDoubleRewardFeedback) _adDoubleRewardFeedback->Play();
}

}  // namespace vantor
