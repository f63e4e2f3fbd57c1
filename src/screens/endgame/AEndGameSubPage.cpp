/*
 * Shows one end of a run, with a reward if there is one and a button that leads home. Init hands
 * over the reward and has to come before Show, which displays it. Show also listens to the button,
 * and Hide drops that subscription before it deactivates the object. Derived pages can override
 * what the button does and exchange the reward later.
 */
#include "screens/endgame/AEndGameSubPage.h"

#include "core/services/GetService.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "screens/rewards/RewardView.h"
#include "ui/buttons/GameButton.h"
#include "ui/components/InputBlockerService.h"
#include "ui/loading/LoadingService.h"
#include "world/gameplay/IRunAnalytics.h"

namespace vantor {

namespace {

// The page stays until that of the station takes its place. The run stands still as long as its scene is there.
engine::Task<> GoHome() {
  // The token lives in the coroutine, so the pause lasts through the whole scene switch, even if
  // the page gives up its own.
  const TokenHold pause(GetService<SimulationService>()->Pause());
  co_await GetService<LoadingService>()->SwitchScene("MetaScene");
}

}  // namespace

void AEndGameSubPage::Describe(engine::TypeBuilder& type) {
  type.Class<AEndGameSubPage>("Zelkor.UI.AEndGameSubPage")
      .Base<Component>()
      .Field("_canvasGroup", &AEndGameSubPage::_canvasGroup)
      .Option("Required")
      .Field("_homeButton", &AEndGameSubPage::_homeButton)
      .Option("Required")
      .Field("_rewardView", &AEndGameSubPage::_rewardView);
}

void AEndGameSubPage::Init(engine::Ref<UIService> uiService, Reward reward) {
  _uiService = std::move(uiService);
  _reward = std::move(reward);
}

void AEndGameSubPage::Show() {
  Owner().SetActive(true);
  SetVisible(true);
  _home = _homeButton->OnClick.Subscribe(this, &AEndGameSubPage::OnHomeButtonClicked);
  UpdateRewardVisual();
  StartRoutine(&AEndGameSubPage::IgnoreTapsOfTheFight).Forget();
}

// Whoever still taps at the tricks doesn't answer the page with it.
engine::Task<> AEndGameSubPage::IgnoreTapsOfTheFight() {
  const TokenHold noInput(GetService<InputBlockerService>()->Block());
  // Real time, since the run may be paused while the page is up. The block ends with the
  // coroutine.
  co_await engine::RealSeconds(0.8);
}

void AEndGameSubPage::Hide() {
  SetVisible(false);
  _home.Dispose();
  Owner().SetActive(false);
}

void AEndGameSubPage::SetVisible(bool visible) { _canvasGroup->SetVisible(visible); }

void AEndGameSubPage::SetReward(Reward reward) {
  _reward = std::move(reward);
  UpdateRewardVisual();
}

void AEndGameSubPage::UpdateRewardVisual() {
  if (!_rewardView) return;
  // An empty reward hides the view instead of leaving an old one on it, also when SetReward
  // changes it later.
  _rewardView->Owner().SetActive(!_reward.IsEmpty());
  if (!_reward.IsEmpty()) _rewardView->SetReward(_reward);
}

void AEndGameSubPage::OnHomeButtonClicked() {
  if (const auto analytics = IRunAnalytics::Find()) analytics->SetIsIngame(false);
  // Nobody waits for the switch, and it uses nothing of this page, so it doesn't depend on the
  // page staying alive.
  GoHome().Forget();
}

}  // namespace vantor
