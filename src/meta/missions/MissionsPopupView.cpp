/*
 * Opens the missions popup with its three parts: the list of missions, the weekly track and the
 * daily track. Activate waits for the base popup, starts the three parts without waiting for them
 * and switches the game context. Deactivate hands the context back and shuts the parts down.
 */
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
  const auto show = [](const auto& track, const char* rewardType, const char* resourceType) {
    // The routine is started on the track, not on the popup, so that the track's own Deactivate
    // can stop it.
    track->StartRoutine(&MissionRewardsHolder::InitializeAsync, std::string(rewardType), std::string(resourceType))
        .Forget();
  };
  _missionsHolderView->StartRoutine(&MissionsHolderView::InitializeAsync, true).Forget();
  show(_weeklyRewardsHolder, Keys::weeklyMissionType, Keys::weeklyMissionPoints);
  show(_dailyRewardsHolder, Keys::dailyMissionType, Keys::dailyMissionPoints);
  _gameContextService->SetContext(EGameContext::MISSIONS);
  co_return true;
}

// Also before the first use, and when the player has left for another part of the game. The slots would go on following
// what he does there.
void MissionsPopupView::Deactivate() {
  GameAnimatedPopupView::Deactivate();
  // Changes the context only while it is still that of the missions, or it would overwrite the one
  // set by wherever the player went.
  if (_gameContextService->GetContext() == EGameContext::MISSIONS) _gameContextService->SetContext(EGameContext::META);
  _missionsHolderView->Deactivate();
  _weeklyRewardsHolder->Deactivate();
  _dailyRewardsHolder->Deactivate();
}

}  // namespace vantor
