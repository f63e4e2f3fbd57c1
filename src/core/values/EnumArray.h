#pragma once

#include "core/values/EnumUtils.h"

namespace vantor {

// One value for each value of an enumeration that counts 0, 1, 2 and so on. Data has it as the list `_data`, which is
// taken as it was written: after a change of the enumeration it can be shorter or longer.
template <class T, engine::DescribedEnum E>
class EnumArray {
 public:
  template <class TypeBuilder>
  static void Describe(TypeBuilder& type) {
    type.template Class<EnumArray>().Field("_data", &EnumArray::_data);
  }

  EnumArray() : _data(Keys().size()) {}

  static const std::vector<E>& Keys() { return GetValues<E>(); }
  // Of the enumeration's values, whatever data holds.
  static int Count() { return static_cast<int>(Keys().size()); }

  // Throw IndexOutOfRangeError for a slot that data doesn't have.
  T& operator[](int slot) { return _data[Checked(slot)]; }
  const T& operator[](int slot) const { return _data[Checked(slot)]; }
  T& operator[](E key) { return (*this)[static_cast<int>(key)]; }
  const T& operator[](E key) const { return (*this)[static_cast<int>(key)]; }

  auto begin() { return _data.begin(); }
  auto end() { return _data.end(); }
  auto begin() const { return _data.begin(); }
  auto end() const { return _data.end(); }
  // Every key with its value: for (auto [key, value] : array.Pairs()).
  auto Pairs() const {
    struct Iterator {
      std::pair<E, const T&> operator*() const { return {Keys()[slot], (*array)[slot]}; }
      Iterator& operator++() { return ++slot, *this; }
      bool operator==(const Iterator&) const = default;
      const EnumArray* array;
      int slot;
    };
    struct Range {
      Iterator begin() const { return {array, 0}; }
      Iterator end() const { return {array, Count()}; }
      const EnumArray* array;
    };
    return Range{this};
  }

  int IndexOf(const T& item) const {
    const auto found = std::find(begin(), end(), item);
    return found != end() ? static_cast<int>(found - begin()) : -1;
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }
  void Fill(const T& item) {
    for (int slot = 0; slot < Count(); ++slot) (*this)[slot] = item;
  }
  void Clear() { Fill(T()); }

 private:
  size_t Checked(int slot) const {
    if (slot < 0 || slot >= std::ssize(_data)) ThrowIndex();
    return static_cast<size_t>(slot);
  }
  [[noreturn]] static void ThrowIndex() {
    throw engine::IndexOutOfRangeError("Index was outside the bounds of the array.");
  }

  std::vector<T> _data;
};

template <class T, engine::DescribedEnum E>
using IReadOnlyEnumArray = const EnumArray<T, E>;

}  // namespace vantor
