#pragma once

#include "core/services/ServicesManager.h"
#include "ui/components/ButtonView.h"

namespace vantor {

class MissionSlotView;
class MissionsService;

// For developers: completes the mission of its slot. In a release it does nothing.
class DebugCompleteMissionButtonView : public ButtonView {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  void OnClicked() override;

 private:
  engine::Ref<MissionSlotView> _missionSlotView;
  CachedService<MissionsService> _missionsService;
};

}  // namespace vantor
