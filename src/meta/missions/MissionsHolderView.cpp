/*
 * Fills the list of missions with slots and puts them in order. InitializeAsync asks the service
 * for the active missions, makes sure there are enough slots, binds them one to one and then sorts
 * them. The order is worked out there alone, so a mission claimed while the list is open keeps its
 * place until the next call.
 */
#include "meta/missions/MissionsHolderView.h"

#include <algorithm>

#include "assets/address/AddressableAssetsUtility.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "meta/missions/MissionSlotView.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"

namespace vantor {

void MissionsHolderView::Describe(engine::TypeBuilder& type) {
  type.Class<MissionsHolderView>("_Game.Meta.Missions.UI.MissionsHolderView")
      .Base<Component>()
      .Field("_missionSlotPrefab", &MissionsHolderView::_missionSlotPrefab)
      .Option("Required");
}

// Slots that are left over stay hidden.
engine::Task<> MissionsHolderView::InitializeAsync(bool shouldResetSlots) {
  if (shouldResetSlots) ResetMissionSlots();
  const std::vector<engine::Ptr<MissionInfo>> missions = _missionsService->GetActiveMissions();
  co_await StartRoutine(&MissionsHolderView::EnsureSlotsExistAsync, missions.size());
  // Runs over the slots, not the missions: if the prefab failed to load there may be fewer slots
  // than missions. The index given to a slot is the mission's place in the service's list, before
  // sorting.
  for (size_t i = 0; i < _missionSlots.size(); ++i) {
    _missionSlots[i]->Owner().SetActive(i < missions.size());
    if (i < missions.size()) _missionSlots[i]->Initialize(missions[i], static_cast<int>(i));
  }
  ReorderSlots();
}

// Also slots that are still loading.
void MissionsHolderView::Deactivate() {
  StopAllRoutines();
  ResetMissionSlots();
}

void MissionsHolderView::ResetMissionSlots() {
  _missionSlots.clear();
  for (engine::Transform* child : Transform().Children()) engine::Destroy(engine::Ref(&child->Owner()));
}

engine::Task<> MissionsHolderView::EnsureSlotsExistAsync(size_t requiredCount) {
  const auto slot = co_await AddressableAssetsUtility::LoadPrefabAsync<MissionSlotView>(
      _missionSlotPrefab, engine::Ref<engine::SceneObject>(&Owner()));
  // Adds what is lacking and keeps the rest: with 3 slots and 5 missions, two are created.
  while (slot && _missionSlots.size() < requiredCount) {
    _missionSlots.push_back(engine::SceneObject::Instantiate(*slot, &Transform()));
  }
}

void MissionsHolderView::ReorderSlots() {
  const auto place = [](const engine::Ref<MissionSlotView>& slot) {
    const engine::Ptr<MissionInfo>& mission = slot->MissionInfo();
    if (!mission || mission->Claimed()) return 2;
    return mission->ReadyToClaim() ? 0 : 1;
  };
  // The sort is stable, so missions in the same group keep their order. The siblings are then
  // arranged to match the vector.
  std::ranges::stable_sort(_missionSlots, {}, place);
  for (size_t i = 0; i < _missionSlots.size(); ++i) {
    _missionSlots[i]->Transform().SetSiblingIndex(static_cast<int>(i));
  }
}

}  // namespace vantor
