/*
 * A developer action for a mission slot: it reads the mission from the MissionSlotView on the same
 * object and has the missions service complete it. The slot must have been initialized first,
 * since until then it has no mission.
 */
#include "meta/missions/DebugCompleteMissionButtonView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "meta/missions/MissionSlotView.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"

namespace vantor {

void DebugCompleteMissionButtonView::Describe(engine::TypeBuilder& type) {
  type.Class<DebugCompleteMissionButtonView>("_Game.Meta.Missions.UI.DebugCompleteMissionButtonView")
      .Base<Component>()
      .Requires<MissionSlotView>()
      .Operation("Complete", &DebugCompleteMissionButtonView::Complete);
}

void DebugCompleteMissionButtonView::Complete() {
  _missionsService->ForceComplete(Get<MissionSlotView>()->MissionInfo()->Id());
}

}  // namespace vantor
