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
  static constexpr const char* TypeDaily = "daily_mission";

  // Its type is that of the set to which the mission belongs, such as TypeDaily.
  static AnalyticsTournamentUpdateEvent CreateMissionStart(const IMissionsService& missions, std::string missionType,
                                                           int completionAmount, std::string description);
  static AnalyticsTournamentUpdateEvent CreateMissionEnd(const IMissionsService& missions, const MissionInfo& mission);
  static AnalyticsTournamentUpdateEvent CreateMissionCollect(const IMissionsService& missions,
                                                             const MissionInfo& mission);

  std::string _tournamentId, _stepName, _status, _missionStart, _missionEnd, _duration, _missionType, _missionName,
      _missionId, _rewardsValues, _description, _missionGoal;

 private:
  AnalyticsTournamentUpdateEvent(const IMissionsService& missions, std::string stepName, std::string status,
                                 std::string missionType, int amount, std::string description);
  AnalyticsTournamentUpdateEvent(const IMissionsService& missions, std::string stepName, std::string status,
                                 const MissionInfo& mission);
};

}  // namespace vantor
