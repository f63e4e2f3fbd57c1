#pragma once

#include <set>

#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

// A set within a save, which has it as a plain list.
template <class T>
class ItemsProgressionSet {
 public:
  static void Describe(engine::TypeBuilder& type) {
    type.Class<ItemsProgressionSet>()
        .Field("_items", &ItemsProgressionSet::_items)
        .BeforeWrite(&ItemsProgressionSet::ToList)
        .AfterRead(&ItemsProgressionSet::FromList);
  }

  int Count() const noexcept { return static_cast<int>(_itemsSet.size()); }
  void Set(T item) { _itemsSet.insert(std::move(item)); }
  void Remove(const T& item) { _itemsSet.erase(item); }
  bool Contains(const T& item) const { return _itemsSet.contains(item); }
  void Clear() {
    _itemsSet.clear();
    _items.clear();
  }
  const std::set<T>& Items() const noexcept { return _itemsSet; }

 private:
  void ToList() { _items.assign(_itemsSet.begin(), _itemsSet.end()); }
  void FromList() {
    _itemsSet.clear();
    for (const T& item : _items) {
      if (!_itemsSet.insert(item).second) {
        engine::LogError(engine::Format("Item {0} already exists in the set", item));
      }
    }
  }

  std::set<T> _itemsSet;
  std::vector<T> _items;  // as they are stored
};

}  // namespace vantor
