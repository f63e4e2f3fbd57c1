#pragma once

namespace vantor {

struct MissionConfigDTO;

// Implemented by the service that hears these events. Some come while the services start, so it has to be there first.
class IMissionAnalytics {
 protected:
  ~IMissionAnalytics() = default;
};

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
