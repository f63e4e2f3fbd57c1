/*
 * Tells the type system which fields the equipment rows have, under which keys they are read from
 * JSON, and which table an id points into. The options after a field belong to that field, and a
 * "RowOf" path follows the keys from the game's configuration down, so "equipment.items" is the
 * items list in the equipment section. Once a whole equipment section has been read, the rarities
 * of its items are put in order. Below that are the comparison of categories and the look-up of
 * sell prices, which needs two keys at once.
 */
#include "configuration/game/EquipmentConfigDTO.h"

#include <algorithm>

#include "core/values/StringExtensions.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::TypeBuilder;

// The quoted names are the keys in the JSON. Renaming a member alone leaves the documents
// readable, but changing a quoted name changes what they must write. Both ids here are references:
// the item, and the rarity in which it is given.
void EquipmentInitialItemConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentInitialItemConfigDTO>()
      .Field("id", &EquipmentInitialItemConfigDTO::id)
      .Option("RowOf", "equipment.items")
      .Field("rarityId", &EquipmentInitialItemConfigDTO::rarityId)
      .Option("RowOf", "equipment.rarities");
}

void EquipmentInitialSlotConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentInitialSlotConfigDTO>()
      .Field("id", &EquipmentInitialSlotConfigDTO::id)
      .Option("RowOf", "equipment.slots");
}

void EquipmentInitialConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentInitialConfigDTO>()
      .Field("items", &EquipmentInitialConfigDTO::items)
      .Field("slots", &EquipmentInitialConfigDTO::slots);
}

// A row without one of the percentages keeps the member's default of 0.
void EquipmentLevelConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentLevelConfigDTO>()
      .Field("index", &EquipmentLevelConfigDTO::index)
      .Field("powerPercentage", &EquipmentLevelConfigDTO::powerPercentage)
      .Field("healthPercentage", &EquipmentLevelConfigDTO::healthPercentage)
      .Field("attackPercentage", &EquipmentLevelConfigDTO::attackPercentage);
}

// The id is what the slots, items and prices name in their categoryId, so changing it in the data
// means changing it in those rows too.
void EquipmentCategoryConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentCategoryConfigDTO>()
      .Field("id", &EquipmentCategoryConfigDTO::id)
      .Option("Id")
      .Field("name", &EquipmentCategoryConfigDTO::name)
      .Field("iconId", &EquipmentCategoryConfigDTO::iconId)
      .Option("Address")
      .Field("currencyId", &EquipmentCategoryConfigDTO::currencyId)
      .Option("RowOf", "economy.currencies")
      .Field("propertiesApplyToSelf", &EquipmentCategoryConfigDTO::propertiesApplyToSelf)
      .Field("lockedIconId", &EquipmentCategoryConfigDTO::lockedIconId)
      .Option("Address")
      .Option("Optional");
}

// Only the id is the slot's own key. Several slots may name the same category.
void EquipmentSlotConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentSlotConfigDTO>()
      .Field("id", &EquipmentSlotConfigDTO::id)
      .Option("Id")
      .Field("categoryId", &EquipmentSlotConfigDTO::categoryId)
      .Option("RowOf", "equipment.categories")
      .Field("emptyAllowed", &EquipmentSlotConfigDTO::emptyAllowed)
      .Field("name", &EquipmentSlotConfigDTO::name)
      .Field("description", &EquipmentSlotConfigDTO::description)
      .Field("priority", &EquipmentSlotConfigDTO::priority);
}

// SortRarities takes the order from here, so a changed number moves that rarity within the items
// that have it.
void EquipmentRarityConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentRarityConfigDTO>()
      .Field("id", &EquipmentRarityConfigDTO::id)
      .Option("Id")
      .Field("name", &EquipmentRarityConfigDTO::name)
      .Field("order", &EquipmentRarityConfigDTO::order)
      .Field("styleId", &EquipmentRarityConfigDTO::styleId)
      .Option("Address");
}

// Price is a type of its own inside the list, so it needs its own description for the rows of
// "prices" to be read. A row of {"trainParts": 15} leaves upgradeMaterial at 0.
void EquipmentUpgradePriceConfigDTO::Price::Describe(TypeBuilder& type) {
  type.Class<Price>().Field("trainParts", &Price::trainParts).Field("upgradeMaterial", &Price::upgradeMaterial);
}

// The category is both the row's own key and a reference, since GetUpgradePriceByCategoryId finds
// the row by it. That allows one row for a category, with its prices by position.
void EquipmentUpgradePriceConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentUpgradePriceConfigDTO>()
      .Field("categoryId", &EquipmentUpgradePriceConfigDTO::categoryId)
      .Option("Id")
      .Option("RowOf", "equipment.categories")
      .Field("prices", &EquipmentUpgradePriceConfigDTO::prices);
}

// Neither field is marked as the row's id, because only the two together tell a row apart: a
// category comes back once for every rarity that has a price.
void EquipmentSellPriceConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentSellPriceConfigDTO>()
      .Field("categoryId", &EquipmentSellPriceConfigDTO::categoryId)
      .Option("RowOf", "equipment.categories")
      .Field("rarityId", &EquipmentSellPriceConfigDTO::rarityId)
      .Option("RowOf", "equipment.rarities")
      .Field("priceUpgradeMaterial", &EquipmentSellPriceConfigDTO::priceUpgradeMaterial);
}

void CustomParameterConfigDTO::Describe(TypeBuilder& type) {
  type.Class<CustomParameterConfigDTO>()
      .Field("name", &CustomParameterConfigDTO::name)
      .Field("title", &CustomParameterConfigDTO::title)
      .Field("value", &CustomParameterConfigDTO::value)
      .Field("iconId", &CustomParameterConfigDTO::iconId)
      .Option("Address")
      .Option("Optional");
}

// An entity may come from one of four tables, written as paths in one string with spaces between
// them. A new kind of entity needs its path added here.
void LoadoutConfigDTO::Describe(TypeBuilder& type) {
  type.Class<LoadoutConfigDTO>()
      .Field("entityId", &LoadoutConfigDTO::entityId)
      .Option("RowOf", "combat.wagons combat.abilities combat.perks combat.weapons")
      .Option("Optional")
      .Field("level", &LoadoutConfigDTO::level)
      .Field("customDescription", &LoadoutConfigDTO::customDescription)
      .Field("isStartingLoadout", &LoadoutConfigDTO::isStartingLoadout)
      .Field("isHidden", &LoadoutConfigDTO::isHidden);
}

// An empty id stands for no condition, hence the option beside the reference. The same holds for
// the spawnable below.
void InitialConditionConfigDTO::Describe(TypeBuilder& type) {
  type.Class<InitialConditionConfigDTO>()
      .Field("id", &InitialConditionConfigDTO::id)
      .Option("RowOf", "combat.gameplayInitialConditions")
      .Option("Optional")
      .Field("value", &InitialConditionConfigDTO::value)
      .Field("description", &InitialConditionConfigDTO::description);
}

void EquipmentSpawnableConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentSpawnableConfigDTO>()
      .Field("id", &EquipmentSpawnableConfigDTO::id)
      .Option("RowOf", "combat.spawnables")
      .Option("Optional")
      .Field("description", &EquipmentSpawnableConfigDTO::description);
}

// The rarity is the row's key within its item and also a reference to the shared rarity, which
// holds the order and the style. What differs from item to item, such as name, icon and base
// numbers, is kept here.
void EquipmentItemRarityConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentItemRarityConfigDTO>()
      .Field("rarityId", &EquipmentItemRarityConfigDTO::rarityId)
      .Option("Id")
      .Option("RowOf", "equipment.rarities")
      .Field("name", &EquipmentItemRarityConfigDTO::name)
      .Field("description", &EquipmentItemRarityConfigDTO::description)
      .Field("iconId", &EquipmentItemRarityConfigDTO::iconId)
      .Option("Address")
      .Field("basePower", &EquipmentItemRarityConfigDTO::basePower)
      .Field("baseHealth", &EquipmentItemRarityConfigDTO::baseHealth)
      .Field("baseAttack", &EquipmentItemRarityConfigDTO::baseAttack)
      .Field("loadouts", &EquipmentItemRarityConfigDTO::loadouts)
      .Field("startingLoadoutDescription", &EquipmentItemRarityConfigDTO::startingLoadoutDescription)
      .Field("spawnable", &EquipmentItemRarityConfigDTO::spawnable)
      .Field("initialCondition", &EquipmentItemRarityConfigDTO::initialCondition);
}

// The rarities may be written in any order, as EquipmentConfigDTO sorts them after reading. An
// item read by itself keeps them as written, for it can't see the table with their order.
void EquipmentItemConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentItemConfigDTO>()
      .Field("id", &EquipmentItemConfigDTO::id)
      .Option("Id")
      .Field("categoryId", &EquipmentItemConfigDTO::categoryId)
      .Option("RowOf", "equipment.categories")
      .Field("weight", &EquipmentItemConfigDTO::weight)
      .Field("customParameter", &EquipmentItemConfigDTO::customParameter)
      .Field("rarities", &EquipmentItemConfigDTO::rarities);
}

// The keys of the lists are also the second half of the "RowOf" paths above, so renaming one means
// changing those paths as well. The sorting hangs on this type and not on the item because it
// needs both items and rarities to be there.
void EquipmentConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EquipmentConfigDTO>()
      .Field("initial", &EquipmentConfigDTO::initial)
      .Field("levels", &EquipmentConfigDTO::levels)
      .Field("categories", &EquipmentConfigDTO::categories)
      .Field("slots", &EquipmentConfigDTO::slots)
      .Field("items", &EquipmentConfigDTO::items)
      .Field("rarities", &EquipmentConfigDTO::rarities)
      .Field("upgradePrices", &EquipmentConfigDTO::upgradePrices)
      .Field("sellPrices", &EquipmentConfigDTO::sellPrices)
      .AfterRead(&EquipmentConfigDTO::SortRarities);
}

// Puts the rarities of each item in ascending order, so that the best one is the last. With rare
// at 2 and common at 1, an item that lists rare, common ends up with common, rare.
void EquipmentConfigDTO::SortRarities() {
  const auto order = [this](const EquipmentItemRarityConfigDTO& row) {
    const EquipmentRarityConfigDTO* rarity = GetRarityById(row.rarityId);
    // A rarity that isn't in the table counts as 0, so it comes before those with a positive order
    // instead of stopping the read.
    return rarity != nullptr ? rarity->order : 0;
  };
  // The sort is stable: rows of equal order, unknown rarities among them, stay as the document has
  // them.
  for (EquipmentItemConfigDTO& item : items) std::ranges::stable_sort(item.rarities, {}, order);
}

// Only the ids are compared, so "Hat" and "hat" are the same category even when names or icons
// differ. The price look-up below is stricter and wants the exact letters.
bool operator==(const EquipmentCategoryConfigDTO& a, const EquipmentCategoryConfigDTO& b) {
  return EqualsIgnoringCase(a.id, b.id);
}

const EquipmentSellPriceConfigDTO* EquipmentConfigDTO::GetSellPriceByCategoryAndRarity(
    std::string_view categoryId, std::string_view rarityId) const {
  // Searches from the back, so that of two rows with the same category and rarity the later one
  // counts.
  const auto row = std::find_if(sellPrices.rbegin(), sellPrices.rend(), [&](const auto& price) {
    return price.categoryId == categoryId && price.rarityId == rarityId;
  });
  // The pointer leads into sellPrices and holds only as long as that list isn't changed or
  // replaced.
  return row != sellPrices.rend() ? &*row : nullptr;
}

}  // namespace vantor
