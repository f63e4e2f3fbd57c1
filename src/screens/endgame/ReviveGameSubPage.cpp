/*
 * Offers to go on after a defeat, for as long as a countdown runs. Show starts the countdown, and
 * a click on the ad button stops it. A successful ad followed by a successful respawn hides the
 * page and lets the run continue. Every other way out, be it the end of the countdown, a failed ad
 * or the home button, goes through ShowDefeatPage.
 */
#include "screens/endgame/ReviveGameSubPage.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "run/completion/EndGamePageConfig.h"
#include "ui/buttons/ARewardedButtonAny.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "ui/components/InputBlockerService.h"
#include "ui/views/UIService.h"
#include "world/gameplay/GameplayService.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {

namespace {

// The offer still stands there while it fades, but it has been taken.
engine::Task<> GoOn(engine::Ref<UIService> ui) {
  // The hold lives in the coroutine, so it spans the whole hiding. The function has its own
  // reference to the UI and uses nothing of the sub page, which is going away meanwhile.
  const TokenHold noInput(GetService<InputBlockerService>()->Block());
  co_await ui->HidePageAsync();
}

}  // namespace

void ReviveGameSubPage::Describe(engine::TypeBuilder& type) {
  type.Class<ReviveGameSubPage>("Zelkor.UI.ReviveGameSubPage")
      .Base<AEndGameSubPage>()
      .Field("_adRespawnButton", &ReviveGameSubPage::_adRespawnButton)
      .Option("Required")
      .Field("_countdownText", &ReviveGameSubPage::_countdownText)
      .Option("Required")
      .Field("_countdownFeedback", &ReviveGameSubPage::_countdownFeedback)
      .Field("_countdownTextFormat", &ReviveGameSubPage::_countdownTextFormat)
      .Option("Required");
}

void ReviveGameSubPage::OnWake() {
  AEndGameSubPage::OnWake();
  _adRespawnButton->Clicked.Add(this, &ReviveGameSubPage::OnAdClicked);
  _adRespawnButton->AdEnded.Add(this, &ReviveGameSubPage::OnAdEnded);
}

void ReviveGameSubPage::Show() {
  AEndGameSubPage::Show();
  _countdown = StartRoutine(&ReviveGameSubPage::RunCountdown);
  _countdown.Forget();
}

void ReviveGameSubPage::Hide() {
  // Otherwise the routine could still bring up the defeat page after the offer has gone.
  StopCountdown();
  AEndGameSubPage::Hide();
}

// In real time: the run stands still. While nobody sees the offer, under a popup or another program, it waits.
engine::Task<> ReviveGameSubPage::WaitASecond() {
  // Frames are added up and what exceeds the second is dropped: at 0.3 seconds a frame, this takes
  // four frames, or 1.2 seconds.
  for (float seen = 0; seen < 1;) {
    co_await engine::NextFrame();
    if (_uiService->GetPopupCount() == 0 && engine::App::Current().HasFocus()) seen += engine::Time().unscaledDelta;
  }
}

engine::Task<> ReviveGameSubPage::RunCountdown() {
  // Zero is shown for a second too: a setting of 3 shows 3, 2, 1, 0 and lasts about four seconds.
  // A negative setting goes straight to the defeat page.
  for (int left = GetService<GameConfigService>()->GameConfig().combat.common.respawnCountdownSeconds; left >= 0;
       --left) {
    _countdownText->SetText(engine::Format(_countdownTextFormat, left));
    if (_countdownFeedback) _countdownFeedback->Play();
    co_await StartRoutine(&ReviveGameSubPage::WaitASecond);
  }
  _adRespawnButton->Owner().SetActive(false);
  ShowDefeatPage();
}

void ReviveGameSubPage::StopCountdown() {
  // The handle is taken out first, so stopping twice does no harm, as when Hide follows a click.
  if (_countdown) StopRoutine(std::exchange(_countdown, {}));
}

void ReviveGameSubPage::OnAdClicked() {
  // The defeat page must not come up while the ad plays. The countdown isn't resumed; OnAdEnded
  // decides what follows.
  StopCountdown();
  GetService<EventDispatcherService>()->Raise(RewardedButtonPressedAnalyticsEvent{"revive", "Revive"});
}

void ReviveGameSubPage::OnAdEnded(AD_STATUS status) {
  // The order matters: a respawn is tried only if the ad has succeeded. If either fails, the offer
  // is over.
  if (status != AD_STATUS::SUCCEEDED || !GetService<GameplayService>()->PlayerRespawnController().Respawn()) {
    _adRespawnButton->Owner().SetActive(false);
    return ShowDefeatPage();
  }
  GetService<PlayerStateService>()->UndoDeferredReset();
  GetService<EventDispatcherService>()->Raise<AnalyticsReviveEvent>();
  GoOn(_uiService).Forget();
}

void ReviveGameSubPage::ShowDefeatPage() {
  // Set before SetPage, so that IsFollowed already answers true while the page is being replaced.
  _isDeclined = true;
  const auto config = engine::New<EndGamePageConfig>();
  config->reviveDisabled = true;
  config->reward = _reward;
  _uiService->SetPage(config);
}

// The button declines the offer; home is one page further.
void ReviveGameSubPage::OnHomeButtonClicked() {
  StopCountdown();
  ShowDefeatPage();
}

}  // namespace vantor
