#pragma once

#include "player/saves/AGameProgression.h"
#include "player/saves/ItemsProgressionMap.h"
#include "player/saves/ItemsProgressionSet.h"

namespace vantor {

// The save of all gear that a player has.
class EquipmentProgression : public AGameProgression {
 public:
  struct EquipmentItem {
    static void Describe(engine::TypeBuilder& type);

    std::string id;  // that of the configuration
    std::string uuid;
    std::string rarityId;
  };
  // What is stored under a slot's id, and under a category's: the level of all its items.
  struct EquipmentSlot {
    static void Describe(engine::TypeBuilder& type);

    std::string id;
    bool unlocked = false;
    int level = 0;
    std::string equippedItemUuid;  // empty for none
  };

  static void Describe(engine::TypeBuilder& type);
  std::string SaveName() const override { return "EquipmentProgression"; }
  void ResetData() override;

  const OrderedMap<std::string, EquipmentItem>& Items() const { return _items.Items(); }
  void SetItem(EquipmentItem item);

  // A new one when there is none; it isn't stored.
  EquipmentSlot GetSlot(const std::string& id) const { return _slots.Get(id); }
  void SetSlot(EquipmentSlot slot);

  bool IsInitialItemGained(const std::string& itemId) const { return _gainedInitialItems.Contains(itemId); }
  void SetInitialItemGained(const std::string& itemId);

  bool HasNewItems() const { return _hasNewItems; }  // which he hasn't seen yet
  void SetHasNewItems(bool hasNewItems);

  // Takes all items; levels and unlocked slots stay. The first ones come again with the next start.
  void ClearItems();

 private:
  ItemsProgressionMap<EquipmentItem, &EquipmentItem::uuid> _items;
  ItemsProgressionMap<EquipmentSlot, &EquipmentSlot::id> _slots;
  ItemsProgressionSet<std::string> _gainedInitialItems;
  bool _hasNewItems = false;
};

}  // namespace vantor
