/*
 * Adds to the common end page what a defeat needs: the player's state is reset, the row of stages
 * is set up and the game context changes to defeat.
 */
#include "screens/endgame/DefeatGameSubPage.h"

#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "screens/stages/StageSequenceView.h"
#include "ui/context/GameContextService.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {

void DefeatGameSubPage::Describe(engine::TypeBuilder& type) {
  type.Class<DefeatGameSubPage>("Zelkor.UI.DefeatGameSubPage")
      .Base<AEndGameSubPage>()
      .Field("_stageButtonHolder", &DefeatGameSubPage::_stageButtonHolder)
      .Option("Required");
}

void DefeatGameSubPage::Show() {
  // Comes first, so that the stages are set up after the reset.
  GetService<PlayerStateService>()->TryResetStateOnDefeat();
  _stageButtonHolder->Initialize();
  AEndGameSubPage::Show();
  GetService<GameContextService>()->SetContext(EGameContext::DEFEAT);
}

void DefeatGameSubPage::OnHomeButtonClicked() {
  // Asked for once more before the base class starts the way home.
  GetService<PlayerStateService>()->TryResetStateOnDefeat();
  AEndGameSubPage::OnHomeButtonClicked();
}

}  // namespace vantor
