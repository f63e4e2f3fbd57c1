#pragma once

namespace vantor {

struct MissionConfigDTO;

// For analytics: the player has got a mission, the one at this place of his set.
struct AnalyticsMissionStartEvent {
  const MissionConfigDTO& missionConfig;
  int indexId = 0;
};

// He has done what it asks for.
struct AnalyticsMissionEndEvent {
  const MissionConfigDTO& missionConfig;
  int indexId = 0;
};

}  // namespace vantor
