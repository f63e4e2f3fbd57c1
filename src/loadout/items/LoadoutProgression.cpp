/*
 * Keeps what the player has reached with each loadout item, and the order of those he owns.
 * Changes go through LoadoutProgression::SetItem, which assigns places and saves, while
 * LoadoutItems holds the records in a map by id. For storage the map is copied to a list before
 * writing and rebuilt from it after reading.
 */
#include "loadout/items/LoadoutProgression.h"

#include <algorithm>

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"

namespace vantor {

void LoadoutItem::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutItem>()
      .Field("id", &LoadoutItem::id)
      .Field("unlocked", &LoadoutItem::unlocked)
      .Field("persistentLevel", &LoadoutItem::persistentLevel)
      .Field("equipmentLevel", &LoadoutItem::equipmentLevel)
      .Field("roguelikeChapterLevel", &LoadoutItem::roguelikeChapterLevel)
      .Field("roguelikeIngameLevel", &LoadoutItem::roguelikeIngameLevel)
      .Field("order", &LoadoutItem::order);
}

// Added in 64 bits, where four ints can't overflow, and then limited to the range of int.
int LoadoutItem::Level() const {
  return ClampToInt(int64_t{persistentLevel} + equipmentLevel + roguelikeChapterLevel + roguelikeIngameLevel);
}

// An item with equipmentLevel 2 and nothing else has Level() 2 but an earned level of 0: it is
// merely lent.
int LoadoutItem::EarnedLevel() const {
  return ClampToInt(int64_t{persistentLevel} + roguelikeChapterLevel + roguelikeIngameLevel);
}

void LoadoutItems::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutItems>()
      .Field("_items", &LoadoutItems::_items)
      .BeforeWrite(&LoadoutItems::ToList)
      .AfterRead(&LoadoutItems::FromList);
}

LoadoutItem LoadoutItems::GetItem(std::string_view id) const {
  const auto found = _itemsMap.find(id);
  if (found != _itemsMap.end()) return found->second;
  LoadoutItem item;
  item.id = id;
  return item;
}

void LoadoutItems::SetItem(LoadoutItem item) {
  // Only rises, even when an item moves forward or is lost, so a place once given isn't given to a
  // new item.
  _maxOrder = std::max(_maxOrder, item.order);
  std::string id = item.id;
  _itemsMap.insert_or_assign(std::move(id), std::move(item));
}

void LoadoutItems::Clear() {
  _itemsMap.clear();
  _maxOrder = 0;
}

void LoadoutItems::ToList() {
  _items.clear();
  for (const auto& [id, item] : _itemsMap) _items.push_back(item);
}

// When an id is listed twice the later record wins, but the earlier one's order still counts for
// the maximum.
void LoadoutItems::FromList() {
  Clear();
  for (const LoadoutItem& item : _items) SetItem(item);
}

void LoadoutProgression::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutProgression>().Base<AGameProgression>().Field("_items", &LoadoutProgression::_items);
}

void LoadoutProgression::ResetData() {
  _items.Clear();
  Save();
}

// Points into the map, so don't hold on to it across changes of the items.
const LoadoutItem* LoadoutProgression::FindOwned(std::string_view id) const {
  const auto found = Items().find(id);
  return found != Items().end() && found->second.Exists() ? &found->second : nullptr;
}

void LoadoutProgression::SetItem(LoadoutItem item) {
  const LoadoutItem stored = GetItem(item.id);
  // An unchanged item is neither stored nor saved again. The comparison includes the order.
  if (stored == item) return;
  if (!item.Exists()) {
    item.order = -1;
  } else if (!stored.Exists()) {
    // With a highest order of 9 a new item gets 10, whatever the caller has set. An item owned
    // before and after keeps the order that the caller passes.
    item.order = AddSaturated(_items.MaxOrder(), 1);
  }
  _items.SetItem(std::move(item));
  Save();
}

int LoadoutProgression::GetOwnedUpgradesCount() const {
  int count = 0;
  for (const auto& [id, item] : Items()) count = AddSaturated(count, item.EarnedLevel());
  return count;
}

}  // namespace vantor
