/*
 * Shows one milestone of a points track and lets the player claim it. Initialize binds the slot to
 * a config row and a points resource, then subscribes to the button, to the inventory item with
 * the row's id and to the points. Those callbacks and Claim end in UpdateReward, which works out
 * the state anew from the services instead of storing it.
 */
#include "meta/missions/MissionRewardSlotView.h"

#include "configuration/game/EconomyConfigDTO.h"
#include "core/objects/StringHelper.h"
#include "core/services/GetService.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "progress/daily/MissionsService.h"
#include "progress/rewards/RewardService.h"
#include "screens/rewards/RewardResourceView.h"
#include "ui/buttons/GameButton.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

void MissionRewardSlotView::Describe(engine::TypeBuilder& type) {
  type.Class<MissionRewardSlotView>("_Game.Meta.Missions.UI.MissionRewardSlotView")
      .Base<Component>()
      .Field("_claimButton", &MissionRewardSlotView::_claimButton)
      .Option("Required")
      .Field("_unclaimedButtonStyle", &MissionRewardSlotView::_unclaimedButtonStyle)
      .Option("Required")
      .Field("_availableButtonStyle", &MissionRewardSlotView::_availableButtonStyle)
      .Option("Required")
      .Field("_claimedButtonStyle", &MissionRewardSlotView::_claimedButtonStyle)
      .Option("Required")
      .Field("_requiredPointsText", &MissionRewardSlotView::_requiredPointsText)
      .Option("Required")
      .Field("_rewardIcon", &MissionRewardSlotView::_rewardIcon)
      .Option("Required")
      .Field("_claimedIcon", &MissionRewardSlotView::_claimedIcon)
      .Option("Required")
      .Field("_availableFeedback", &MissionRewardSlotView::_availableFeedback);
}

// Keeps the address of rewardConfig, not a copy, so the row must outlive the slot. UpdateReward
// and Claim read it and need this call first.
void MissionRewardSlotView::Initialize(const MissionRewardConfigDTO& rewardConfig, std::string pointsType) {
  _rewardconfig = &rewardConfig;
  _pointsType = std::move(pointsType);
  _requiredPointsText->SetText(AmountText(rewardConfig.requiredPoints));
  const Reward reward = GetService<RewardService>()->GetReward(rewardConfig.rewardId).value_or(Reward());
  if (const engine::Ptr<ARewardResource> main = reward.GetMainResource()) _rewardIcon->SetRewardResource(*main);
  // Drops the subscriptions of an earlier call, so that a slot initialized twice does not react
  // twice.
  _listening.clear();
  _listening.push_back(_claimButton->OnClick.Subscribe(this, &MissionRewardSlotView::Claim));
  _listening.push_back(
      _playerInventoryService->RegisterToItemChange(rewardConfig.id, {this, &MissionRewardSlotView::OnRewardChanged}));
  _listening.push_back(
      _playerInventoryService->RegisterToItemChange(_pointsType, {this, &MissionRewardSlotView::OnPointsChanged}));
  UpdateReward(false);
}

void MissionRewardSlotView::UpdateReward(bool feedback) {
  const bool isClaimed = _missionsService->IsRewardClaimed(_rewardconfig->id);
  // Being claimed wins over having enough points. At 30 required points, 29 leave the slot
  // unclaimed and 30 make it available, but once claimed it stays so whatever the points are.
  const bool isAvailable =
      !isClaimed && _playerInventoryService->GetQuantity(_pointsType) >= _rewardconfig->requiredPoints;
  _claimedIcon->Owner().SetActive(isClaimed);
  _claimButton->SetAvailable(isAvailable);
  _claimButton->Stylizer()->ApplyStyle(isClaimed     ? _claimedButtonStyle
                                       : isAvailable ? _availableButtonStyle
                                                     : _unclaimedButtonStyle);
  // Feedback is asked for after a change of points, not on the first display or after a claim.
  if (isAvailable && feedback && _availableFeedback) _availableFeedback->Play();
}

void MissionRewardSlotView::Claim() {
  _missionsService->ClaimRewards(_missionsService->GetActiveRewardsByType(_rewardconfig->type, _pointsType));
  // Redraws at once, without relying on an inventory callback to do it.
  UpdateReward(false);
}

}  // namespace vantor
