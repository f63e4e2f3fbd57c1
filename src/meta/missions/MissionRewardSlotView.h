/*
 * Declares the view of a single milestone on a track of mission points. It holds a pointer to the
 * config row and the name of the points resource, and both change callbacks lead to the same
 * redraw. They differ in the flag they pass: a change of points may play the feedback, a change of
 * the reward item may not.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"

namespace engine {
class FeedbackPlayer;
class Image;
class Label;
}  // namespace engine

namespace vantor {

class GameButton;
class MissionsService;
class PlayerInventoryService;
class RewardResourceView;
class Style;
struct InventoryTransactionData;
struct MissionRewardConfigDTO;

// A milestone: its reward, and the points that it takes. A press claims all that can be claimed on its track.
class MissionRewardSlotView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(const MissionRewardConfigDTO& rewardConfig, std::string pointsType);

 private:
  void UpdateReward(bool feedback);
  void OnRewardChanged(const InventoryTransactionData&) { UpdateReward(false); }
  void OnPointsChanged(const InventoryTransactionData&) { UpdateReward(true); }
  void Claim();

  engine::Ref<GameButton> _claimButton;
  engine::Ptr<Style> _unclaimedButtonStyle, _availableButtonStyle, _claimedButtonStyle;
  engine::Ref<engine::Label> _requiredPointsText;
  engine::Ref<RewardResourceView> _rewardIcon;
  engine::Ref<engine::Image> _claimedIcon;
  engine::Ref<engine::FeedbackPlayer> _availableFeedback;

  const MissionRewardConfigDTO* _rewardconfig = nullptr;
  std::string _pointsType;
  CachedService<MissionsService> _missionsService;
  CachedService<PlayerInventoryService> _playerInventoryService;
  // Kept together so that Initialize can drop them all before it subscribes again.
  std::vector<engine::Subscription> _listening;
};

}  // namespace vantor
