/*
 * Adds the seven component types of the missions interface to the current type registry. A new
 * component of this group has to be added to one of the lists here as well to be registered with
 * them.
 */
#include "engine/types/Type.h"
#include "meta/missions/DebugCompleteMissionButtonView.h"
#include "meta/missions/MissionButtonView.h"
#include "meta/missions/MissionRewardSlotView.h"
#include "meta/missions/MissionRewardsHolder.h"
#include "meta/missions/MissionSlotView.h"
#include "meta/missions/MissionsHolderView.h"
#include "meta/missions/MissionsPopupView.h"

namespace vantor {

void RegisterMetaMissionsTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<MissionButtonView, MissionsPopupView, MissionsHolderView, MissionSlotView>();
  types.Add<MissionRewardsHolder, MissionRewardSlotView, DebugCompleteMissionButtonView>();
}

}  // namespace vantor
