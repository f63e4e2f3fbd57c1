#pragma once

#include "configuration/game/EquipmentConfigDTO.h"
#include "engine/base/Shared.h"
#include "loadout/items/EquipmentParameters.h"
#include "progress/rewards/CurrencyPrice.h"

namespace vantor {

class ARewardResource;
class EquipmentService;
class EquipmentSlot;

ENGINE_ENUM(ItemEquippingPolicy, ToEmptySlot, ToEmptyOrSingleSlot);
ENGINE_ENUM(ItemEquippingStatus, Success, FailedAlreadyEquipped, FailedNotAvailableSlots, FailedAllSlotsEquipped,
            FailedInternalError);

// Which item it is, in which rarity.
struct EquipmentItemKind {
  const EquipmentItemConfigDTO* config = nullptr;
  const EquipmentItemRarityConfigDTO* embedded = nullptr;  // the item as it is in this rarity
  const EquipmentRarityConfigDTO* rarity = nullptr;
  const EquipmentCategoryConfigDTO* category = nullptr;

  explicit operator bool() const { return config != nullptr; }
  std::string AnalyticsName() const { return rarity->id + "_" + config->id; }
};

// An item of gear that a player has, or that he may get. All that he has of a category share one level.
class EquipmentItem : public engine::Shared {
 public:
  EquipmentItem(EquipmentService& service, const EquipmentItemKind& kind, std::string uuid, int level);

  const std::string& Uuid() const noexcept { return _uuid; }
  const EquipmentItemKind& Kind() const noexcept { return _kind; }
  const std::string& Id() const { return _kind.config->id; }
  const EquipmentItemConfigDTO& Config() const { return *_kind.config; }
  const EquipmentItemRarityConfigDTO& EmbeddedRarityConfig() const { return *_kind.embedded; }
  const EquipmentRarityConfigDTO& Rarity() const { return *_kind.rarity; }
  const EquipmentCategoryConfigDTO& Category() const { return *_kind.category; }

  const engine::Ref<EquipmentSlot>& Slot() const noexcept { return _slot; }  // none while he doesn't wear it
  bool IsEquipped() const { return static_cast<bool>(_slot); }
  bool CheckIsSuperiorRarity() const;  // than what he wears in its place
  bool HasBetterRarity() const { return Config().rarities.back().rarityId != Rarity().id; }
  ItemEquippingStatus TryEquipInSuitableSlot(ItemEquippingPolicy policy);

  int Level() const;  // counted from 0
  int MaxLevel() const;
  bool MaxLevelReached() const { return Level() >= MaxLevel(); }
  EquipmentParameters Parameters() const;
  CurrencyPrice UpgradePrice() const;    // to the next level; nothing at the highest
  bool CheckIsUpgradeAvailable() const;  // he wears it and can pay
  bool TryUpgrade() { return TryUpgrade(1); }
  bool TryUpgradeWhilePossible() { return TryUpgrade(MaxLevel() - Level()); }

  engine::Ptr<ARewardResource> SellReward() const;  // for a second one
  void MarkAsPersistent();                          // from now on he has it

 private:
  friend EquipmentService;
  friend EquipmentSlot;
  bool TryUpgrade(int levels);  // as many of these as he can pay, at once

  engine::Ref<EquipmentService> _service;
  const EquipmentItemKind _kind;
  const std::string _uuid;
  const int _creationLevel;  // until he has it
  bool _isPersistent = false;
  engine::Ref<EquipmentSlot> _slot;
};

}  // namespace vantor
