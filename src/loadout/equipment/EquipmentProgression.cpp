/*
 * Describes the fields of the gear save to the type system and changes its contents. Callers get
 * slot records as copies, alter them and hand them back whole. The setters save right away, so
 * several changes in a row are several calls of Save.
 */
#include "loadout/equipment/EquipmentProgression.h"

namespace vantor {

void EquipmentProgression::EquipmentItem::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentItem>()
      .Field("id", &EquipmentItem::id)
      .Field("uuid", &EquipmentItem::uuid)
      .Field("rarityId", &EquipmentItem::rarityId);
}

void EquipmentProgression::EquipmentSlot::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentSlot>()
      .Field("id", &EquipmentSlot::id)
      .Field("unlocked", &EquipmentSlot::unlocked)
      .Field("level", &EquipmentSlot::level)
      .Field("equippedItemUuid", &EquipmentSlot::equippedItemUuid);
}

void EquipmentProgression::Describe(engine::TypeBuilder& type) {
  type.Class<EquipmentProgression>()
      .Base<AGameProgression>()
      .Field("_items", &EquipmentProgression::_items)
      .Field("_slots", &EquipmentProgression::_slots)
      .Field("_gainedInitialItems", &EquipmentProgression::_gainedInitialItems)
      .Field("_hasNewItems", &EquipmentProgression::_hasNewItems);
}

// Goes further than ClearItems: levels, unlocked slots and worn items are dropped along with the
// gear.
void EquipmentProgression::ResetData() {
  _gainedInitialItems.Clear();
  _items.Clear();
  _slots.Clear();
  Save();
}

void EquipmentProgression::SetItem(EquipmentItem item) {
  _items.Set(std::move(item));
  Save();
}

// Replaces the whole record under its id. Start from GetSlot and change one field, or the level,
// the unlocking or the worn item is lost.
void EquipmentProgression::SetSlot(EquipmentSlot slot) {
  _slots.Set(std::move(slot));
  Save();
}

void EquipmentProgression::SetInitialItemGained(const std::string& itemId) {
  _gainedInitialItems.Set(itemId);
  Save();
}

void EquipmentProgression::SetHasNewItems(bool hasNewItems) {
  // Saves only when the flag really changes, so repeated calls cost nothing.
  if (std::exchange(_hasNewItems, hasNewItems) != hasNewItems) Save();
}

void EquipmentProgression::ClearItems() {
  // A copy, because the loop writes to _slots while it goes through them.
  const OrderedMap<std::string, EquipmentSlot> slots = _slots.Items();
  for (auto [id, slot] : slots) {
    slot.equippedItemUuid.clear();
    _slots.Set(std::move(slot));
  }
  _items.Clear();
  _gainedInitialItems.Clear();
  Save();
}

}  // namespace vantor
