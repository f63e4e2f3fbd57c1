/*
 * Keeps a player's resources as a list, which is what gets stored, beside a map from id to place
 * in that list. Lookups go through the map. Reading, replacing the list and removing build the map
 * anew, while adding appends and enters just the new place.
 */
#include "inventory/resources/PlayerInventory.h"

#include "core/values/ListExtension.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {

void ResourceItem::Describe(engine::TypeBuilder& type) {
  type.Class<ResourceItem>("Zelkor.PlayerInventoryNS.ResourceItem")
      .Field("resourceId", &ResourceItem::resourceId)
      .Field("quantity", &ResourceItem::quantity);
}

std::string ResourceItem::ToString() const {
  return engine::Format("resourceId: {0}, quantity: {1}", resourceId, quantity);
}

int GetResourceCount(const std::vector<ResourceItem>& items, std::string_view resourceId) {
  // Duplicates are added up here, unlike in GetQuantity: with gold 2 and gold 3 this answers 5,
  // the inventory 3.
  return Sum(items, [&](const ResourceItem& item) { return item.resourceId == resourceId ? item.quantity : 0; });
}

void PlayerInventory::Describe(engine::TypeBuilder& type) {
  type.Class<PlayerInventory>("Zelkor.PlayerInventoryNS.PlayerInventory")
      .Field("items", &PlayerInventory::items)
      .AfterRead(&PlayerInventory::BuildMap);
}

void PlayerInventory::BuildMap() {
  _itemsMap.clear();
  for (size_t place = 0; place < items.size(); ++place) {
    // An entry without an id stays in the list, but Find doesn't see it.
    if (!items[place].resourceId.empty()) _itemsMap.insert_or_assign(items[place].resourceId, place);
  }
}

void PlayerInventory::SetItems(std::vector<ResourceItem> newItems) {
  items = std::move(newItems);
  BuildMap();
}

// The pointer leads into the list, so it must not be kept across a change of the inventory.
const ResourceItem* PlayerInventory::Find(std::string_view resourceId) const {
  const auto found = _itemsMap.find(resourceId);
  return found != _itemsMap.end() ? &items[found->second] : nullptr;
}

int PlayerInventory::GetQuantity(std::string_view resourceId) const {
  const ResourceItem* item = Find(resourceId);
  return item != nullptr ? item->quantity : 0;
}

int PlayerInventory::Add(std::string_view resourceId, int quantity) {
  // The size is the place the new entry is about to get, so the push has to follow at once.
  const auto [entry, isNew] = _itemsMap.try_emplace(std::string(resourceId), items.size());
  if (isNew) items.push_back({entry->first, 0});
  int& sum = items[entry->second].quantity;
  // Signed overflow would be undefined, hence the sum in unsigned.
  return sum = static_cast<int>(static_cast<unsigned>(sum) + static_cast<unsigned>(quantity));
}

void PlayerInventory::Remove(std::string_view resourceId) {
  const std::string id(resourceId);  // it may be the entry's own
  // Later entries move up, which makes their places in the map wrong.
  if (std::erase_if(items, [&](const ResourceItem& item) { return item.resourceId == id; }) > 0) BuildMap();
}

}  // namespace vantor
