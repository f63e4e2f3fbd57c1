/*
 * Opens the fitting page at the end of a run and keeps the simulation paused behind it. Activate
 * takes the pause, picks a prefab by the config and the chance to respawn, and shows an instance
 * of it; Deactivate gives the pause back and hides that instance. The show and hide animations are
 * cut short where one end follows another.
 */
#include "screens/endgame/EndGamePage.h"

#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "framework/events/EventDispatcherService.h"
#include "screens/endgame/AEndGameSubPage.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

void EndGamePage::Describe(engine::TypeBuilder& type) {
  type.Class<EndGamePage>("Zelkor.UI.EndGamePage")
      .Base<IPage>()
      .Field("_revivePagePrefab", &EndGamePage::_revivePagePrefab)
      .Option("Required")
      .Field("_victoryPagePrefab", &EndGamePage::_victoryPagePrefab)
      .Option("Required")
      .Field("_finalePagePrefab", &EndGamePage::_finalePagePrefab)
      .Option("Required")
      .Field("_defeatPagePrefab", &EndGamePage::_defeatPagePrefab)
      .Option("Required")
      .Field("_content", &EndGamePage::_content)
      .Option("Required");
}

engine::Task<bool> EndGamePage::Activate() {
  co_await IPage::Activate();
  _pauseToken = _simulationService->Pause();
  _openedPage = engine::SceneObject::Instantiate(*GetSuitablePagePrefab(), _content.Get());
  // Show reads the reward, so Init has to come before it.
  _openedPage->Init(uiService, config->reward);
  _openedPage->Show();
  _eventDispatcherService->Raise(AnalyticsPerformanceContextChangeEvent{"EndGame"});
  co_return true;
}

void EndGamePage::Deactivate() {
  // The member is emptied as the token is disposed of, so a second call doesn't release the pause
  // twice.
  if (_pauseToken) std::exchange(_pauseToken, {})->Dispose();
  if (_openedPage) _openedPage->Hide();
}

// The defeat takes the place of the offer in one frame, and the screen stays dark.
engine::Task<> EndGamePage::DoShowAnimation() {
  if (!config->reviveDisabled) return ZelTweenAnimatedPageView<EndGamePageConfig>::DoShowAnimation();
  // Naming the base class bypasses the virtual call, so the controller's own animation doesn't
  // run.
  return animationController->AAnimationController::Show(this);
}

engine::Task<> EndGamePage::DoHideAnimation() {
  // The usual animation also runs if no page was ever opened.
  if (!_openedPage || !_openedPage->IsFollowed()) return ZelTweenAnimatedPageView<EndGamePageConfig>::DoHideAnimation();
  return animationController->AAnimationController::Hide(this);
}

const engine::Ref<AEndGameSubPage>& EndGamePage::GetSuitablePagePrefab() const {
  if (config->victory) return config->isFinale ? _finalePagePrefab : _victoryPagePrefab;
  // A victory never gets here. With revival disabled the defeat page comes even if the controller
  // would still allow a respawn.
  const bool canRevive = !config->reviveDisabled && _gameplayService->PlayerRespawnController().CanRespawn();
  return canRevive ? _revivePagePrefab : _defeatPagePrefab;
}

}  // namespace vantor
