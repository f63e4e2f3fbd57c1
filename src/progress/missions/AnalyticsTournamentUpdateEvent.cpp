#include "progress/missions/AnalyticsTournamentUpdateEvent.h"

#include "progress/missions/IMissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "settings/configuration/EconomyConfigDTO.h"

namespace vantor {

using Event = AnalyticsTournamentUpdateEvent;

Event Event::CreateMissionStart(const IMissionsService& missions, const MissionInfo& mission) {
  return Event(missions, mission, StatusStart, "NULL");
}
Event Event::CreateMissionEnd(const IMissionsService& missions, const MissionInfo& mission) {
  return Event(missions, mission, StatusEnd, "FAIL");
}
Event Event::CreateMissionCollect(const IMissionsService& missions, const MissionInfo& mission) {
  return Event(missions, mission, StatusCollect, "SUCCESS");
}

Event::AnalyticsTournamentUpdateEvent(const IMissionsService& missions, const MissionInfo& mission,
                                      std::string stepName, std::string status)
    : _tournamentId("regular_" + missions.GetWeekStartingDate()),
      _stepName(std::move(stepName)),
      _status(std::move(status)),
      _missionStart(missions.GetStartingDate()),
      _missionEnd(missions.GetEndingDate()),
      _duration(std::to_string(missions.GetDuration())),
      _missionType(mission.Type()),
      _missionName(_missionType + "_" + std::to_string(mission.CompletionAmount())),
      _missionId(_missionName + "_" + _missionStart),
      _rewardsValues(std::to_string(mission.CompletionAmount())),
      _description(mission.MissionConfig().description),
      _missionGoal(_rewardsValues) {}

}  // namespace vantor
