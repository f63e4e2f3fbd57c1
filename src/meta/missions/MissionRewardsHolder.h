#pragma once

#include "core/services/ServicesManager.h"
#include "engine/content/AssetReference.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace vantor {

class GameButton;
class MissionRewardSlotView;
class MissionsService;
class PlayerInventoryService;
struct InventoryTransactionData;
struct MissionRewardConfigDTO;

// A track of milestones, that of the day or of the week: a bar with the points, on which the milestones stand at equal
// distances.
class MissionRewardsHolder : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // A type of milestones, and the resource that their points are.
  engine::Task<> InitializeAsync(std::string rewardType, std::string resourceType);
  void Deactivate();

  void OnFrame() override;

 private:
  using RewardsConfig = std::vector<const MissionRewardConfigDTO*>;
  RewardsConfig GetRewardsConfig() const;
  int GetPoints() const;
  // The milestone to which the player is on his way, or the last one.
  static size_t GetCurrentRewardIndex(const RewardsConfig& rewards, int points);
  static float CalculateFill(const RewardsConfig& rewards, int points);

  void ClearSlots();
  void UpdateProgress();
  void UpdateClaimAll();
  void OnPointsChanged(const InventoryTransactionData&) { UpdateProgress(); }
  void OnRewardChanged(const InventoryTransactionData&) { UpdateClaimAll(); }
  void OnClaimAll();

  engine::Ref<engine::Image> rewardProgressBar;
  engine::TypedAssetReference<MissionRewardSlotView> _rewardSlotPrefab;
  engine::Ref<engine::Transform> _holderTransform;
  engine::Ref<engine::Label> _currentPointsText, _timeLeftText;
  engine::Ref<GameButton> _claimAllButton;
  std::string _rewardType, _resourceType;

  CachedService<MissionsService> _missionsService;
  CachedService<PlayerInventoryService> _playerInventoryService;
  std::vector<engine::Subscription> _listening;
  engine::Tween _fill;
};

}  // namespace vantor
