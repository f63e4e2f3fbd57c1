#pragma once

#include <string_view>

#include "engine/scene/Component.h"

namespace vantor {

class IMissionsService;

// Tells the missions what players do, each tracker one kind of it:
//
//   MissionTracker _defeats{MissionTypes::DefeatEntities};
//   _defeats.AddProgress(1, entity.Id());
//
// Before there are missions nobody hears it.
class MissionTracker {
 public:
  explicit MissionTracker(std::string_view missionType) : _missionType(missionType) {}
  void AddProgress(int amount, std::string_view parameter = {}) const;

 private:
  std::string_view _missionType;  // one of MissionTypes
  mutable engine::Ref<IMissionsService> _missionsService;
};

// Reports that the player has come, once each time that the game begins: also anew, with the missions of another day.
class LoginMissionTracker : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
};

}  // namespace vantor
