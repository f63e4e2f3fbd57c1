#pragma once

#include "configuration/game/ConfigRows.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

struct EquipmentInitialItemConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string rarityId;
};

struct EquipmentInitialSlotConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
};

// What a new player has.
struct EquipmentInitialConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::vector<EquipmentInitialItemConfigDTO> items;
  std::vector<EquipmentInitialSlotConfigDTO> slots;
};

// By how much a level raises what an item has, in percent.
struct EquipmentLevelConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  int index = 0;  // counted from 1
  float powerPercentage = 0;
  float healthPercentage = 0;
  float attackPercentage = 0;
};

struct EquipmentCategoryConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  // Whatever the letter case of the ids.
  friend bool operator==(const EquipmentCategoryConfigDTO& a, const EquipmentCategoryConfigDTO& b);

  std::string id;
  std::string name;
  std::string iconId;
  std::string currencyId;              // what its items cost to upgrade, and bring when sold
  bool propertiesApplyToSelf = false;  // its items don't strengthen the train but what they bring along
  std::string lockedIconId;
};

struct EquipmentSlotConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string categoryId;
  bool emptyAllowed = false;
  std::string name;
  std::string description;
  int priority = 0;
};

struct EquipmentRarityConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string name;
  int order = 0;  // the highest is the best
  std::string styleId;
};

struct EquipmentUpgradePriceConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  struct Price {
    static void Describe(engine::TypeBuilder& type);
    int trainParts = 0;
    int upgradeMaterial = 0;  // of the category's currency
  };

  std::string categoryId;
  std::vector<Price> prices;  // from each level to the next
};

struct EquipmentSellPriceConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string categoryId;
  std::string rarityId;
  int priceUpgradeMaterial = 0;
};

// A line of its own on an item's screen.
struct CustomParameterConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  bool IsValid() const { return !(name.empty() && title.empty() && value.empty() && iconId.empty()); }

  std::string name;
  std::string title;
  std::string value;
  std::string iconId;
};

// Levels of a wagon, weapon, ability or perk that an item lends.
struct LoadoutConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string entityId;
  int level = 0;
  std::string customDescription;
  bool isStartingLoadout = false;  // unlocks the entity for good
  bool isHidden = false;
};

// What an item adds to the start of a run; no id for nothing.
struct InitialConditionConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  int value = 0;
  std::string description;
};

// The companion that an item brings; no id for none.
struct EquipmentSpawnableConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string description;
};

// An item as it is in one rarity.
struct EquipmentItemRarityConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string rarityId;
  std::string name;
  std::string description;
  std::string iconId;
  float basePower = 0;
  float baseHealth = 0;
  float baseAttack = 0;
  std::vector<LoadoutConfigDTO> loadouts;
  std::string startingLoadoutDescription;
  EquipmentSpawnableConfigDTO spawnable;
  InitialConditionConfigDTO initialCondition;
};

struct EquipmentItemConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  const EquipmentItemRarityConfigDTO* GetRarityById(std::string_view id) const {
    return GetById(rarities, id, &EquipmentItemRarityConfigDTO::rarityId);
  }
  bool HasRarity(std::string_view id) const { return GetRarityById(id) != nullptr; }

  std::string id;
  std::string categoryId;
  float weight = 0;  // among the items that a reward draws from
  CustomParameterConfigDTO customParameter;
  std::vector<EquipmentItemRarityConfigDTO> rarities;  // the best one comes last
};

// Look-ups answer none when there is no such row.
struct EquipmentConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  const EquipmentCategoryConfigDTO* GetCategoryById(std::string_view id) const { return GetById(categories, id); }
  const EquipmentSlotConfigDTO* GetSlotById(std::string_view id) const { return GetById(slots, id); }
  const EquipmentItemConfigDTO* GetItemById(std::string_view id) const { return GetById(items, id); }
  const EquipmentRarityConfigDTO* GetRarityById(std::string_view id) const { return GetById(rarities, id); }
  const EquipmentUpgradePriceConfigDTO* GetUpgradePriceByCategoryId(std::string_view id) const {
    return GetById(upgradePrices, id, &EquipmentUpgradePriceConfigDTO::categoryId);
  }
  const EquipmentSellPriceConfigDTO* GetSellPriceByCategoryAndRarity(std::string_view categoryId,
                                                                     std::string_view rarityId) const;

  EquipmentInitialConfigDTO initial;
  std::vector<EquipmentLevelConfigDTO> levels;
  std::vector<EquipmentCategoryConfigDTO> categories;
  std::vector<EquipmentSlotConfigDTO> slots;
  std::vector<EquipmentItemConfigDTO> items;
  std::vector<EquipmentRarityConfigDTO> rarities;
  std::vector<EquipmentUpgradePriceConfigDTO> upgradePrices;
  std::vector<EquipmentSellPriceConfigDTO> sellPrices;

 private:
  void SortRarities();
};

}  // namespace vantor
