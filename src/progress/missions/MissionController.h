#pragma once

#include "progress/missions/MissionInfo.h"

namespace vantor {

class EventDispatcherService;
class IMissionsService;

// Counts reports for an active mission, and gives its points.
class MissionController : public engine::Shared {
 public:
  MissionController(engine::Ptr<vantor::MissionInfo> missionInfo, const IMissionsService& missionsService)
      : _missionInfo(std::move(missionInfo)), _missionsService(missionsService) {}

  vantor::MissionInfo& MissionInfo() const { return *_missionInfo; }
  const std::string& Id() const { return _missionInfo->Id(); }
  const std::string& Type() const { return _missionInfo->Type(); }
  bool IsReadyToClaim() const { return _missionInfo->ReadyToClaim(); }

  void AddProgress(int amount, std::string_view parameter);
  // The points count for the day and for the week. Nothing happens when the mission isn't ready.
  void ClaimReward();

 private:
  engine::Ptr<vantor::MissionInfo> _missionInfo;
  const IMissionsService& _missionsService;  // its owner
  CachedService<PlayerInventoryService> _playerInventoryService;
  CachedService<EventDispatcherService> _eventDispatcherService;
};

}  // namespace vantor
