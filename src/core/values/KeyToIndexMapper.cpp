/*
 * Keeps names in a list and their indices in a map, both under one lock. An index is the name's
 * place in the list, and names are never removed, so it stays valid.
 */
#include "core/values/KeyToIndexMapper.h"

#include "engine/base/LogConsole.h"

namespace vantor {

int KeyIndices::Count() const {
  std::lock_guard lock(_lock);
  return static_cast<int>(_names.size());
}

int KeyIndices::NameToIndex(std::string_view name) {
  if (name.empty()) {
    engine::LogError("Mapper: Name is null or empty");
    return invalidIndex;
  }
  std::lock_guard lock(_lock);
  if (const auto known = _indices.find(name); known != _indices.end()) return known->second;
  const int index = static_cast<int>(_names.size());
  // The map's key is a view of the stored text, not of the argument. A deque doesn't move its
  // items when it grows at the end, so these views stay valid.
  _indices.emplace(_names.emplace_back(name), index);
  return index;
}

const std::string& KeyIndices::IndexToName(int index) const {
  {
    std::lock_guard lock(_lock);
    if (index >= 0 && index < std::ssize(_names)) return _names[static_cast<size_t>(index)];
  }
  engine::LogError("Mapper: Index is out of range");
  static const std::string none;
  return none;
}

}  // namespace vantor
