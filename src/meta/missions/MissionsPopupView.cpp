#include "meta/missions/MissionsPopupView.h"

#include "engine/types/Describe.h"
#include "inventory/resources/ResourceKeys.h"
#include "meta/missions/MissionRewardsHolder.h"
#include "meta/missions/MissionsHolderView.h"
#include "ui/context/GameContextService.h"

namespace vantor {

using Keys = ResourceKeys;

void MissionsPopupView::Describe(engine::TypeBuilder& type) {
  type.Class<MissionsPopupView>("_Game.Meta.Missions.UI.MissionsPopupView")
      .Base<IPopup>()
      .Field("_missionsHolderView", &MissionsPopupView::_missionsHolderView)
      .Option("Required")
      .Field("_weeklyRewardsHolder", &MissionsPopupView::_weeklyRewardsHolder)
      .Option("Required")
      .Field("_dailyRewardsHolder", &MissionsPopupView::_dailyRewardsHolder)
      .Option("Required");
}

engine::Task<bool> MissionsPopupView::Activate() {
  co_await GameAnimatedPopupView::Activate();
  const auto start = [](const auto& holder, auto method, auto... arguments) {
    holder->StopAllRoutines();
    holder->StartRoutine(method, std::move(arguments)...).Forget();
  };
  start(_missionsHolderView, &MissionsHolderView::InitializeAsync, true);
  start(_weeklyRewardsHolder, &MissionRewardsHolder::InitializeAsync, std::string(Keys::weeklyMissionType),
        std::string(Keys::weeklyMissionPoints));
  start(_dailyRewardsHolder, &MissionRewardsHolder::InitializeAsync, std::string(Keys::dailyMissionType),
        std::string(Keys::dailyMissionPoints));
  _gameContextService->SetContext(EGameContext::MISSIONS);
  co_return true;
}

// Also before the first use, and when the player has left for another part of the game. The slots would go on following
// what he does there.
void MissionsPopupView::Deactivate() {
  GameAnimatedPopupView::Deactivate();
  if (_gameContextService->GetContext() == EGameContext::MISSIONS) _gameContextService->SetContext(EGameContext::META);
  _missionsHolderView->ResetMissionSlots();
  _weeklyRewardsHolder->Deactivate();
  _dailyRewardsHolder->Deactivate();
}

}  // namespace vantor
