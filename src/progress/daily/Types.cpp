/*
 * Registers the mission service as a type, along with a content check on the ids of missions and
 * their rewards. A mission's id is itself the inventory key of its status, so an id that is used
 * elsewhere would make two things share one stored number. The check collects the keys that are
 * already in use and then adds the configured ids one at a time.
 */
#include <set>

#include "configuration/game/EconomyConfigDTO.h"
#include "engine/content/ContentChecks.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/daily/MissionsService.h"

namespace vantor {

namespace {

using Keys = ResourceKeys;

// What is stored under their ids stands among everything else that players have and do.
void CheckIds(const EconomyConfigDTO& economy, const engine::ContentChecks::Tell& tell) {
  std::set<std::string> taken = {Keys::trainRoadProgress,
                                 Keys::playerStateDeferredReset,
                                 Keys::currentStage,
                                 Keys::currentChapter,
                                 Keys::shownStage,
                                 Keys::shownChapter,
                                 Keys::resetProgressToken,
                                 Keys::weeklyMissionPoints,
                                 Keys::dailyMissionPoints,
                                 Keys::firstTimeOpening,
                                 MissionsService::LastWeeklyRequestKey,
                                 MissionsService::LastDailyRequestKey};
  // Inserted directly and not through take, so a reset parameter that repeats one of the keys
  // above is not told.
  for (const ScheduledResetparameterDTO& row : economy.scheduledResetParameters) taken.insert(row.parameterId);
  const auto take = [&](const std::string& id) {
    if (!taken.insert(id).second) tell("Something else is stored as " + id + ", too.");
  };
  // Missions and rewards go into the same set: if both have an "a", the reward is the one that is
  // told.
  for (const MissionConfigDTO& row : economy.missions) take(row.id);
  for (const MissionRewardConfigDTO& row : economy.missionRewards) take(row.id);
}

}  // namespace

void RegisterProgressDailyTypes() {
  engine::TypeRegistry::Current().Add<MissionsService>();
  engine::ContentChecks::Current().Add(&CheckIds);
}

}  // namespace vantor
