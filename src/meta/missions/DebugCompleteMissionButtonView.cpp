#include "meta/missions/DebugCompleteMissionButtonView.h"

#include "engine/types/Describe.h"
#include "framework/startup/DeveloperTools.h"
#include "meta/missions/MissionSlotView.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"

namespace vantor {

void DebugCompleteMissionButtonView::Describe(engine::TypeBuilder& type) {
  type.Class<DebugCompleteMissionButtonView>("_Game.Meta.Missions.UI.DebugCompleteMissionButtonView")
      .Base<ButtonView>()
      .Field("_missionSlotView", &DebugCompleteMissionButtonView::_missionSlotView)
      .Option("Required");
}

void DebugCompleteMissionButtonView::OnClicked() {
  if (kDeveloperTools) _missionsService->ForceComplete(_missionSlotView->MissionInfo()->Id());
  ButtonView::OnClicked();
}

}  // namespace vantor
