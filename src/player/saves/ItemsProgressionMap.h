#pragma once

#include "core/values/OrderedMap.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

// Items of a save by a key that each of them carries:
//
//   ItemsProgressionMap<EquipmentItem, &EquipmentItem::uuid> _items;
//
// The save has them as a plain list. Whatever is wrong with a key is logged, and nothing is stored.
template <class T, std::string T::* Key>
class ItemsProgressionMap {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<ItemsProgressionMap>()
        .Field("_items", &ItemsProgressionMap::_items)
        .BeforeWrite(&ItemsProgressionMap::ToList)
        .AfterRead(&ItemsProgressionMap::FromList);
  }

  int Count() const noexcept { return static_cast<int>(_itemsMap.size()); }
  // A new item with this key when there is none; it isn't stored.
  T Get(const std::string& key) const {
    const auto found = IsValid(key) ? _itemsMap.find(key) : _itemsMap.end();
    if (found != _itemsMap.end()) return found->second;
    T item{};
    item.*Key = key;
    return item;
  }
  void Set(T item) {
    std::string key = item.*Key;
    if (IsValid(key)) _itemsMap.insert_or_assign(std::move(key), std::move(item));
  }
  bool Has(const std::string& key) const { return IsValid(key) && _itemsMap.contains(key); }
  void Clear() {
    _itemsMap.clear();
    _items.clear();
  }
  // Keys with their items, in the order in which the keys came.
  const OrderedMap<std::string, T>& Items() const noexcept { return _itemsMap; }

 private:
  static bool IsValid(const std::string& key) {
    if (key.empty()) engine::LogError("Item key is null or empty");
    return !key.empty();
  }
  void ToList() {
    _items.clear();
    for (const auto& [key, item] : _itemsMap) _items.push_back(item);
  }
  void FromList() {
    _itemsMap.clear();
    for (const T& item : _items) {
      if (!IsValid(item.*Key)) continue;
      if (!_itemsMap.try_emplace(item.*Key, item).second) engine::LogError("Duplicate item key: " + item.*Key);
    }
  }

  OrderedMap<std::string, T> _itemsMap;
  std::vector<T> _items;  // as they are stored
};

}  // namespace vantor
