/*
 * Registers the tracker type for logins and a content check that reports missions which nobody
 * could complete, or which give their points for nothing.
 */
#include <algorithm>

#include "configuration/game/EconomyConfigDTO.h"
#include "engine/content/ContentChecks.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

namespace {

void CheckMission(const MissionConfigDTO& mission, const engine::ContentChecks::Tell& tell) {
  if (std::ranges::count(MissionTypes::Reported, mission.type) == 0) {
    tell("Nobody could complete " + mission.id + ": nothing counts for " + mission.type + ".");
  }
  // Separate from the check above, so a mission that fails both is told of twice.
  if (mission.completionAmount < 1) tell("There is nothing to do for " + mission.id + ", which gives its points.");
}

}  // namespace

void RegisterProgressMissionsTypes() {
  engine::TypeRegistry::Current().Add<LoginMissionTracker>();
  engine::ContentChecks::Current().Add(&CheckMission);
}

}  // namespace vantor
