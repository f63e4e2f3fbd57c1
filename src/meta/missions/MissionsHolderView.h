#pragma once

#include "core/services/ServicesManager.h"
#include "engine/content/AssetReference.h"
#include "engine/scene/Component.h"

namespace vantor {

class MissionSlotView;
class MissionsService;

// The list of the missions of the day: first those that can be claimed, last those that are.
class MissionsHolderView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<> InitializeAsync(bool shouldResetSlots);
  void Deactivate();

 private:
  void ResetMissionSlots();
  engine::Task<> EnsureSlotsExistAsync(size_t requiredCount);
  void ReorderSlots();

  engine::TypedAssetReference<MissionSlotView> _missionSlotPrefab;
  std::vector<engine::Ref<MissionSlotView>> _missionSlots;
  CachedService<MissionsService> _missionsService;
};

}  // namespace vantor
