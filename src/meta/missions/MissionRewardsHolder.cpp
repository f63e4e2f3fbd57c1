/*
 * Runs one track of milestones, daily or weekly depending on the two keys given to
 * InitializeAsync. That call clears the old slots, draws the bar, subscribes to the points, the
 * milestones and the claim button, and then loads the prefab and creates a slot per milestone.
 * Later changes of points move the bar, and changes of a milestone's item refresh the claim
 * button. Deactivate undoes all this, after which InitializeAsync can run again.
 */
#include "meta/missions/MissionRewardsHolder.h"

#include <algorithm>

#include "assets/address/AddressableAssetsUtility.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/objects/StringHelper.h"
#include "core/services/GetService.h"
#include "engine/interface/InterfaceTweens.h"
#include "engine/interface/Label.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "meta/missions/MissionRewardSlotView.h"
#include "progress/daily/MissionsService.h"
#include "ui/buttons/GameButton.h"

namespace vantor {

void MissionRewardsHolder::Describe(engine::TypeBuilder& type) {
  type.Class<MissionRewardsHolder>("_Game.Meta.Missions.UI.MissionRewardsHolder")
      .Base<Component>()
      .Field("rewardProgressBar", &MissionRewardsHolder::rewardProgressBar)
      .Option("Required")
      .Field("_rewardSlotPrefab", &MissionRewardsHolder::_rewardSlotPrefab)
      .Option("Required")
      .Field("_holderTransform", &MissionRewardsHolder::_holderTransform)
      .Option("Required")
      .Field("_currentPointsText", &MissionRewardsHolder::_currentPointsText)
      .Option("Required")
      .Field("_claimAllButton", &MissionRewardsHolder::_claimAllButton)
      .Option("Required")
      .Field("_timeLeftText", &MissionRewardsHolder::_timeLeftText)
      .Option("Required");
}

// The two keys must be set before anything else here, since the progress and the list of
// milestones are read through them. Subscribing comes before the load, so the bar and the claim
// button already work while the slots are on their way.
engine::Task<> MissionRewardsHolder::InitializeAsync(std::string rewardType, std::string resourceType) {
  _rewardType = std::move(rewardType);
  _resourceType = std::move(resourceType);
  ClearSlots();
  UpdateProgress();
  _listening.clear();
  _listening.push_back(
      _playerInventoryService->RegisterToItemChange(_resourceType, {this, &MissionRewardsHolder::OnPointsChanged}));
  const RewardsConfig rewards = GetRewardsConfig();
  for (const MissionRewardConfigDTO* reward : rewards) {
    _listening.push_back(
        _playerInventoryService->RegisterToItemChange(reward->id, {this, &MissionRewardsHolder::OnRewardChanged}));
  }
  _listening.push_back(_claimAllButton->OnClick.Subscribe(this, &MissionRewardsHolder::OnClaimAll));

  const auto slot = co_await AddressableAssetsUtility::LoadPrefabAsync<MissionRewardSlotView>(
      _rewardSlotPrefab, engine::Ref<engine::SceneObject>(&Owner()));
  // Without a prefab the track goes on with its bar and button, but no slots.
  if (!slot) co_return;
  for (const MissionRewardConfigDTO* reward : rewards) {
    engine::SceneObject::Instantiate(*slot, _holderTransform.Get())->Initialize(*reward, _resourceType);
  }
}

// Stopping the routines first keeps a load that is still pending from adding slots after they were
// cleared.
void MissionRewardsHolder::Deactivate() {
  StopAllRoutines();
  _listening.clear();
  ClearSlots();
}

void MissionRewardsHolder::ClearSlots() {
  for (engine::Transform* child : _holderTransform->Children()) engine::Destroy(engine::Ref(&child->Owner()));
}

void MissionRewardsHolder::OnFrame() {
  // No subscriptions means that the track is not active, so its time label is left alone.
  if (_listening.empty()) return;
  if (_rewardType == ResourceKeys::dailyMissionType) _timeLeftText->SetText(_missionsService->GetDailyTimeLeft());
  if (_rewardType == ResourceKeys::weeklyMissionType) _timeLeftText->SetText(_missionsService->GetWeeklyTimeLeft());
}

// Returns pointers into the game config, in the order of its rows. They hold as long as that
// config does, also across the wait in InitializeAsync.
MissionRewardsHolder::RewardsConfig MissionRewardsHolder::GetRewardsConfig() const {
  RewardsConfig rewards;
  for (const MissionRewardConfigDTO& row : GetService<GameConfigService>()->GameConfig().economy.missionRewards) {
    if (row.type == _rewardType) rewards.push_back(&row);
  }
  return rewards;
}

int MissionRewardsHolder::GetPoints() const { return _playerInventoryService->GetQuantity(_resourceType); }

// --- the bar ---

size_t MissionRewardsHolder::GetCurrentRewardIndex(const RewardsConfig& rewards, int points) {
  // A milestone reached exactly counts as passed. With none left the index steps back to the last
  // one, which needs a list that is not empty; CalculateFill checks that first.
  const auto next = std::ranges::find_if(rewards, [&](const auto* reward) { return reward->requiredPoints > points; });
  return static_cast<size_t>(next - rewards.begin()) - (next == rewards.end() ? 1 : 0);
}

// Gives each milestone an equal share of the bar, whatever its cost, and expects them in rising
// order of points. With milestones at 10, 30 and 60, 20 points are halfway from 10 to 30: index 1,
// part 0.5, fill (0.5 + 1) / 3 = 0.5. From 60 points on, part is held at 1 and the bar is full.
float MissionRewardsHolder::CalculateFill(const RewardsConfig& rewards, int points) {
  if (rewards.empty()) return 0;
  const size_t index = GetCurrentRewardIndex(rewards, points);
  const int previous = index > 0 ? rewards[index - 1]->requiredPoints : 0;
  const int cost = rewards[index]->requiredPoints - previous;
  // Two milestones with the same points would otherwise divide by zero.
  const float part = cost >= 1 ? static_cast<float>(points - previous) / static_cast<float>(cost) : 0;
  return std::clamp((std::clamp(part, 0.0f, 1.0f) + static_cast<float>(index)) / static_cast<float>(rewards.size()),
                    0.0f, 1.0f);
}

void MissionRewardsHolder::UpdateProgress() {
  const int points = GetPoints();
  // Ends the running tween, or two of them would pull at the same bar when points change again
  // within half a second.
  _fill.Kill();
  _fill = engine::TweenFillAmount(*rewardProgressBar, CalculateFill(GetRewardsConfig(), points), 0.5f)
              .SetEase(engine::Ease::InOutSine)
              .SetUnscaled();
  _currentPointsText->SetText(AmountText(points));
  UpdateClaimAll();
}

// --- claims ---

void MissionRewardsHolder::UpdateClaimAll() {
  _claimAllButton->SetAvailable(!_missionsService->GetActiveRewardsByType(_rewardType, _resourceType).empty());
}

void MissionRewardsHolder::OnClaimAll() {
  _missionsService->ClaimRewards(_missionsService->GetActiveRewardsByType(_rewardType, _resourceType));
  UpdateClaimAll();
}

}  // namespace vantor
