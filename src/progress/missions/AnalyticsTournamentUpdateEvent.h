#pragma once

#include <optional>
#include <string>

namespace vantor {

class IMissionsService;
class MissionInfo;

// A step of a mission, for analytics: it began, it ended unfinished, or its reward was taken.
struct AnalyticsTournamentUpdateEvent {
  static constexpr const char* StatusStart = "start";
  static constexpr const char* StatusCollect = "collect";
  static constexpr const char* StatusEnd = "end";

  static AnalyticsTournamentUpdateEvent CreateMissionStart(const IMissionsService& missions,
                                                           const MissionInfo& mission);
  static AnalyticsTournamentUpdateEvent CreateMissionEnd(const IMissionsService& missions, const MissionInfo& mission);
  static AnalyticsTournamentUpdateEvent CreateMissionCollect(const IMissionsService& missions,
                                                             const MissionInfo& mission);

  std::string _tournamentId, _stepName, _status, _missionStart, _missionEnd, _duration, _missionType, _missionName,
      _missionId, _rewardsValues, _description, _missionGoal;

 private:
  AnalyticsTournamentUpdateEvent(const IMissionsService& missions, const MissionInfo& mission, std::string stepName,
                                 std::string status);
};

}  // namespace vantor
