/*
 * Shows one mission and lets the player claim it. Initialize binds the slot to a MissionInfo,
 * subscribes to the claim button and to the missions service, and draws the slot. From then on, an
 * update that carries this mission's id draws it again from the shared MissionInfo. Claim passes
 * that id to the service and leaves the redraw to such an update.
 */
#include "meta/missions/MissionSlotView.h"

#include <algorithm>

#include "configuration/game/EconomyConfigDTO.h"
#include "core/objects/StringHelper.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "screens/tutorials/TutorialTag.h"
#include "ui/buttons/GameButton.h"

namespace vantor {

void MissionSlotView::Describe(engine::TypeBuilder& type) {
  type.Class<MissionSlotView>("_Game.Meta.Missions.UI.MissionSlotView")
      .Base<Component>()
      .Field("_missionReward", &MissionSlotView::_missionReward)
      .Option("Required")
      .Field("_missionDescription", &MissionSlotView::_missionDescription)
      .Option("Required")
      .Field("_missionProgress", &MissionSlotView::_missionProgress)
      .Option("Required")
      .Field("_claimButton", &MissionSlotView::_claimButton)
      .Option("Required")
      .Field("_goButton", &MissionSlotView::_goButton)
      .Field("_readyPanel", &MissionSlotView::_readyPanel)
      .Option("Required")
      .Field("_claimedPanel", &MissionSlotView::_claimedPanel)
      .Option("Required")
      .Field("_progressBar", &MissionSlotView::_progressBar)
      .Option("Required")
      .Field("_claimedTextColor", &MissionSlotView::_claimedTextColor)
      .Field("_tutorialTag", &MissionSlotView::_tutorialTag)
      .Option("Required")
      .Field("_claimFeedback", &MissionSlotView::_claimFeedback);
}

// Takes the colour set on the label before UpdateMission can change it, so that a slot reused for
// an unclaimed mission gets it back.
void MissionSlotView::OnWake() { _defaultTextColor = _missionDescription->Color(); }

// May be called again with another mission: the old subscriptions go first, so a press claims
// once. The info must not be null, as it is read right away.
void MissionSlotView::Initialize(engine::Ptr<vantor::MissionInfo> info, int index) {
  _missionInfo = std::move(info);
  _listening.clear();
  _listening.push_back(_claimButton->OnClick.Subscribe(this, &MissionSlotView::Claim));
  _listening.push_back(_missionsService->RegisterOnMissionsUpdated({this, &MissionSlotView::OnMissionsUpdated}));
  _missionDescription->SetText(_missionInfo->MissionConfig().description);
  UpdateMission();
  _tutorialTag->SetTag("claim_mission_button_" + std::to_string(index));
}

void MissionSlotView::OnMissionsUpdated(const std::string& change) {
  if (change == _missionInfo->Id()) UpdateMission();
}

void MissionSlotView::UpdateMission() {
  const bool isClaimed = _missionInfo->Claimed(), isReady = _missionInfo->ReadyToClaim();
  const int goal = _missionInfo->CompletionAmount();
  // A claimed mission counts as full, and extra progress is cut off: 7 of 5 is shown as 5 of 5.
  const int done = isClaimed ? goal : std::min(_missionInfo->Amount(), goal);
  _missionReward->SetText(AmountText(_missionInfo->GetRewardAmount()));
  _missionProgress->SetText(AmountText(done) + "/" + AmountText(goal));
  // The comparison also covers a goal of zero, which gives a full bar instead of a division by
  // zero.
  _progressBar->SetFillAmount(done < goal ? static_cast<float>(done) / static_cast<float>(goal) : 1);
  _claimButton->Owner().SetActive(!isClaimed);
  _claimButton->SetAvailable(isReady);
  // Hidden in all states of the mission; the reference is optional, hence the check.
  if (_goButton) _goButton->Owner().SetActive(false);
  _readyPanel->SetActive(isReady);
  _claimedPanel->SetActive(isClaimed);
  _missionDescription->SetColor(isClaimed ? _claimedTextColor : _defaultTextColor);
}

void MissionSlotView::Claim() {
  _missionsService->ClaimMission(_missionInfo->Id());
  if (_claimFeedback) _claimFeedback->Play();
}

}  // namespace vantor
