/*
 * Builds the analytics events for the steps of a mission. Each factory fixes the step name and its
 * status text, and both constructors end in the longer one, which asks the missions service for
 * the dates and puts the ids together.
 */
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"

#include "configuration/game/EconomyConfigDTO.h"
#include "progress/missions/IMissionsService.h"
#include "progress/missions/MissionInfo.h"

namespace vantor {

using Event = AnalyticsTournamentUpdateEvent;

// Takes the type, amount and text separately, so no MissionInfo is needed. There is no outcome
// yet, and the status is the text "NULL".
Event Event::CreateMissionStart(const IMissionsService& missions, std::string missionType, int completionAmount,
                                std::string description) {
  return Event(missions, StatusStart, "NULL", std::move(missionType), completionAmount, std::move(description));
}
Event Event::CreateMissionEnd(const IMissionsService& missions, const MissionInfo& mission) {
  return Event(missions, StatusEnd, "FAIL", mission);
}
Event Event::CreateMissionCollect(const IMissionsService& missions, const MissionInfo& mission) {
  return Event(missions, StatusCollect, "SUCCESS", mission);
}

Event::AnalyticsTournamentUpdateEvent(const IMissionsService& missions, std::string stepName, std::string status,
                                      const MissionInfo& mission)
    : AnalyticsTournamentUpdateEvent(missions, std::move(stepName), std::move(status), mission.Type(),
                                     mission.CompletionAmount(), mission.MissionConfig().description) {}

// Members are initialized in the order of their declaration, and some are built from earlier ones:
// the name needs the type, and the id needs the name and the start. SpendCurrency with 500 gives
// the name SpendCurrency_500, and the id appends the start date to it.
Event::AnalyticsTournamentUpdateEvent(const IMissionsService& missions, std::string stepName, std::string status,
                                      std::string missionType, int amount, std::string description)
    : _tournamentId("regular_" + missions.GetWeekStartingDate()),
      _stepName(std::move(stepName)),
      _status(std::move(status)),
      _missionStart(missions.GetStartingDate()),
      _missionEnd(missions.GetEndingDate()),
      _duration(std::to_string(missions.GetDuration())),
      _missionType(std::move(missionType)),
      _missionName(_missionType + "_" + std::to_string(amount)),
      _missionId(_missionName + "_" + _missionStart),
      _rewardsValues(std::to_string(amount)),
      _description(std::move(description)),
      _missionGoal(_rewardsValues) {}

}  // namespace vantor
