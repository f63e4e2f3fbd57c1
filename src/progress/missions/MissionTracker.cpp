/*
 * Passes what players do on to whichever service implements the missions interface, and reports a
 * login once for each scene era.
 */
#include "progress/missions/MissionTracker.h"

#include "core/services/Implementers.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "progress/missions/IMissionsService.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

void MissionTracker::AddProgress(int amount, std::string_view parameter) const {
  // The service is kept only after it has started successfully. Until then each report looks again
  // and is dropped, not queued.
  if (!_missionsService) {
    const ServiceWrapper* service = FindImplementingService<IMissionsService>();
    if (service == nullptr || service->Status() != ServiceStatus::SUCCESS) return;
    _missionsService = FindImplementer<IMissionsService>();
  }
  _missionsService->AddProgress(_missionType, amount, parameter);
}

void LoginMissionTracker::Describe(engine::TypeBuilder& type) {
  type.Class<LoginMissionTracker>("_Game.Meta.Missions.UI.LoginMissionTracker").Base<Component>();
}

void LoginMissionTracker::OnWake() {
  struct Login {
    bool isReported = false;
  };
  // The flag is set before reporting, so a login counts only if the missions service has started
  // by the time the first such component wakes.
  if (std::exchange(engine::SceneEra::Static<Login>().isReported, true)) return;
  MissionTracker(MissionTypes::LogInToGame).AddProgress(1);
}

}  // namespace vantor
