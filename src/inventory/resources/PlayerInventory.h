#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/values/OrderedMap.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// So many of something that can be counted.
struct ResourceItem {
  static void Describe(engine::TypeBuilder& type);
  const std::string& Id() const { return resourceId; }
  std::string ToString() const;

  std::string resourceId;
  int quantity = 0;
};

// Of all entries with this id.
int GetResourceCount(const std::vector<ResourceItem>& items, std::string_view resourceId);

// What a player owns, as it is stored. Quantities may be negative.
class PlayerInventory {
 public:
  static void Describe(engine::TypeBuilder& type);
  PlayerInventory() = default;
  explicit PlayerInventory(std::vector<ResourceItem> items) { SetItems(std::move(items)); }

  const std::vector<ResourceItem>& Items() const { return items; }
  bool IsEmpty() const { return items.empty(); }
  const ResourceItem* Find(std::string_view resourceId) const;
  int GetQuantity(std::string_view resourceId) const;

  // Answers the new quantity; one beyond 32 bits wraps around. Nobody is told of it.
  int Add(std::string_view resourceId, int quantity);
  void Remove(std::string_view resourceId);
  void SetItems(std::vector<ResourceItem> newItems);

 private:
  void BuildMap();

  std::vector<ResourceItem> items;
  OrderedMap<std::string, size_t> _itemsMap;  // places; of several entries with one id the last one counts
};

}  // namespace vantor
