/*
 * Drives the button that leads to the missions popup. While enabled, it listens to the button and
 * to mission updates, and it recounts what can be claimed on enabling and after an update. The
 * time left in the day is refreshed per frame instead. OnDisable lets go of both the button and
 * the updates, so the two calls must stay paired.
 */
#include "meta/missions/MissionButtonView.h"

#include <algorithm>

#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "inventory/resources/ResourceKeys.h"
#include "meta/missions/MissionsPopupView.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "ui/buttons/GameButton.h"
#include "ui/views/UIService.h"

namespace vantor {

using Keys = ResourceKeys;

void MissionButtonView::Describe(engine::TypeBuilder& type) {
  type.Class<MissionButtonView>("_Game.Meta.Missions.UI.MissionButtonView")
      .Base<Component>()
      .Field("_button", &MissionButtonView::_button)
      .Option("Required")
      .Field("_notification", &MissionButtonView::_notification)
      .Option("Required")
      .Field("_notificationText", &MissionButtonView::_notificationText)
      .Option("Required")
      .Field("_notificationFeedback", &MissionButtonView::_notificationFeedback)
      .Field("_timeLeftText", &MissionButtonView::_timeLeftText)
      .Option("Required");
}

void MissionButtonView::OnEnable() {
  _button->OnClick.Add(this, &MissionButtonView::OpenMissions);
  _updates = _missionsService->RegisterOnMissionsUpdated({this, &MissionButtonView::OnMissionsUpdated});
  // Updates raised while the view was disabled went unheard, so the count is taken afresh.
  UpdateNotification();
}

void MissionButtonView::OnDisable() {
  if (_button) _button->OnClick.Remove(this, &MissionButtonView::OpenMissions);
  _updates.Dispose();
}

void MissionButtonView::OnFrame() {
  _timeLeftText->Owner().SetActive(_button->Available());
  if (_button->Available()) _timeLeftText->SetText(_missionsService->GetDailyTimeLeft());
}

void MissionButtonView::UpdateNotification() {
  const auto missions = _missionsService->GetActiveMissions();
  // Reached milestones of both tracks and finished missions add up: two daily milestones, no
  // weekly one and three missions give 5.
  const auto count = static_cast<int>(
      _missionsService->GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints).size() +
      _missionsService->GetActiveRewardsByType(Keys::weeklyMissionType, Keys::weeklyMissionPoints).size() +
      static_cast<size_t>(std::ranges::count_if(missions, [](const auto& each) { return each->ReadyToClaim(); })));
  _notification->SetActive(count > 0);
  _notificationText->SetText(count > 0 ? std::to_string(count) : "");
  // The count is remembered even when it is zero. Going from 2 to 0 and back to 2 therefore plays
  // the feedback again, while an update that leaves it at 2 stays silent.
  const int last = std::exchange(_lastNotificationCount, count);
  if (count > 0 && count != last && _notificationFeedback) _notificationFeedback->Play();
}

void MissionButtonView::OpenMissions() { _uiService->EnqueuePopup(engine::New<MissionsPopupConfig>()); }

}  // namespace vantor
