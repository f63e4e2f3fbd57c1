#pragma once

#include "loadout/equipment/EquipmentItem.h"
#include "progress/rewards/Reward.h"

namespace vantor {

// An item of gear. Who has it in this rarity already gets its price.
class EquipmentRewardResource : public ARewardResource {
 public:
  explicit EquipmentRewardResource(const EquipmentItemKind& kind);

  std::string ToString() const override;  // "ironRose=rare"
  int SubGroupPriority() const override { return 0; }
  bool IsDuplicate() const;  // never after it was given
  void Claim() override;
  RewardVisualData GetVisualData() const override;

 private:
  const EquipmentItemKind _kind;
  bool _itemClaimed = false;
};

// A slot that the player can use from now on.
class EquipmentSlotUnlockRewardResource : public ARewardResource {
 public:
  explicit EquipmentSlotUnlockRewardResource(const std::string& slotId)
      : ARewardResource({RewardGroup::EquipmentSlotUnlock, slotId}) {}

  std::string ToString() const override { return Id(); }
  int SubGroupPriority() const override;
  void Claim() override;
  RewardVisualData GetVisualData() const override;
};

void RegisterEquipmentRewards();

}  // namespace vantor
