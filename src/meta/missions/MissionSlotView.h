/*
 * Declares the slot for a single mission. The slot shares the MissionInfo with the service's list
 * and keeps no progress of its own, so a redraw reads the current state. Initialize must come
 * before a mission update or a claim can be handled, and its subscriptions are what brings both
 * in.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {
class FeedbackPlayer;
class Image;
class Label;
class SceneObject;
}  // namespace engine

namespace vantor {

class GameButton;
class MissionInfo;
class MissionsService;
class TutorialTag;

// One mission: what it asks for, how far the player is, and the points that he can claim.
class MissionSlotView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(engine::Ptr<MissionInfo> info, int index);
  const engine::Ptr<vantor::MissionInfo>& MissionInfo() const noexcept { return _missionInfo; }  // none before

  void OnWake() override;

 private:
  void UpdateMission();
  void OnMissionsUpdated(const std::string& change);
  void Claim();

  engine::Ref<engine::Label> _missionReward, _missionDescription, _missionProgress;
  engine::Ref<GameButton> _claimButton, _goButton;
  engine::Ref<engine::SceneObject> _readyPanel, _claimedPanel;
  engine::Ref<engine::Image> _progressBar;
  // White stands in for the default colour until OnWake has read the label's own.
  engine::Color _claimedTextColor = engine::kWhite, _defaultTextColor = engine::kWhite;
  engine::Ref<TutorialTag> _tutorialTag;
  engine::Ref<engine::FeedbackPlayer> _claimFeedback;

  // Written with its namespace because inside this class the plain name means the accessor.
  engine::Ptr<vantor::MissionInfo> _missionInfo;
  CachedService<MissionsService> _missionsService;
  std::vector<engine::Subscription> _listening;
};

}  // namespace vantor
