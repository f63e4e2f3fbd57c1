#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class FeedbackPlayer;
class Label;
class SceneObject;
}  // namespace engine

namespace vantor {

class GameButton;
class MissionsService;
class UIService;

// Opens the missions, and tells how much can be claimed there and how long the day goes on: what nobody has claimed by
// then is lost.
class MissionButtonView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  void OnMissionsUpdated(const std::string&) { UpdateNotification(); }
  void UpdateNotification();
  void OpenMissions();

  engine::Ref<GameButton> _button;
  engine::Ref<engine::SceneObject> _notification;
  engine::Ref<engine::Label> _notificationText;
  engine::Ref<engine::FeedbackPlayer> _notificationFeedback;
  engine::Ref<engine::Label> _timeLeftText;
  int _lastNotificationCount = 0;
  CachedService<MissionsService> _missionsService;
  CachedService<UIService> _uiService;
  engine::Subscription _updates;
};

}  // namespace vantor
