#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Error.h"

namespace vantor {

// A list that reads as if it went on for ever with default values, and grows when something is written past its end.
// Data has it as the list `_list`.
template <class T>
class Sparsedlist {
 public:
  template <class TypeBuilder>
  static void Describe(TypeBuilder& type) {
    type.template Class<Sparsedlist>().Field("_list", &Sparsedlist::_list);
  }

  Sparsedlist() = default;
  explicit Sparsedlist(int capacity) { _list.reserve(static_cast<size_t>(capacity)); }

  const T& operator[](int index) const {
    static const T none{};
    return IsInside(index) ? _list[static_cast<size_t>(index)] : none;
  }
  // Those that take an index throw ArgumentOutOfRangeError for one that can't be.
  void Set(int index, T value) {
    Check(index >= 0);
    EnsureSize(index + 1);
    _list[static_cast<size_t>(index)] = std::move(value);
  }
  void Insert(int index, T item) {
    Check(index >= 0);
    EnsureSize(index);
    _list.insert(_list.begin() + index, std::move(item));
  }
  void RemoveAt(int index) {
    Check(IsInside(index));
    _list.erase(_list.begin() + index);
  }
  void EnsureSize(int size, const T& defaultValue = {}) {
    if (size > Count()) _list.resize(static_cast<size_t>(size), defaultValue);
  }

  int Count() const { return static_cast<int>(_list.size()); }
  auto begin() const { return _list.begin(); }
  auto end() const { return _list.end(); }
  void Add(T item) { _list.push_back(std::move(item)); }
  void Clear() { _list.clear(); }
  int IndexOf(const T& item) const {
    const auto found = std::find(begin(), end(), item);
    return found != end() ? static_cast<int>(found - begin()) : -1;
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }
  bool Remove(const T& item) {
    const int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }

 private:
  bool IsInside(int index) const { return index >= 0 && index < Count(); }
  static void Check(bool isPossible) {
    if (!isPossible) throw engine::ArgumentOutOfRangeError("index");
  }

  std::vector<T> _list;
};

}  // namespace vantor
