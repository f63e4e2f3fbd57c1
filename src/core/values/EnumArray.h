#pragma once

#include "core/values/EnumUtils.h"
#include "core/values/ItemPointer.h"

namespace vantor {

// The keys of an array with their values.
template <class Array, class E>
struct EnumPairs {
  struct Iterator {
    auto operator*() const {
      return std::pair<E, decltype(array[slot])>(Array::Keys()[static_cast<size_t>(slot)], array[slot]);
    }
    Iterator& operator++() { return ++slot, *this; }
    bool operator==(const Iterator& other) const { return slot == other.slot; }
    const Array& array;
    int slot;
  };
  Iterator begin() const { return {array, 0}; }
  Iterator end() const { return {array, Array::Count()}; }
  const Array& array;
};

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
  auto Pairs() const { return EnumPairs<EnumArray, E>{*this}; }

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

// A look at an array that can't change it, nor outlives it. It may be an array of a type that derives from T, or of
// pointers to such a type where T is a pointer.
template <class T, engine::DescribedEnum E>
class IReadOnlyEnumArray {
  using Item = std::conditional_t<PointerLike<T>, T, const T&>;

 public:
  template <class U>
    requires(PointerLike<T> ? std::convertible_to<const U&, T> : std::convertible_to<const U*, const T*>)
  IReadOnlyEnumArray(const EnumArray<U, E>& array)
      : _array(&array),
        _at([](const void* own, int slot) -> Item { return (*static_cast<const EnumArray<U, E>*>(own))[slot]; }) {}

  static const std::vector<E>& Keys() { return EnumArray<T, E>::Keys(); }
  static int Count() { return EnumArray<T, E>::Count(); }
  Item operator[](int slot) const { return _at(_array, slot); }
  Item operator[](E key) const { return _at(_array, static_cast<int>(key)); }
  auto Pairs() const { return EnumPairs<IReadOnlyEnumArray, E>{*this}; }

 private:
  const void* _array;
  Item (*_at)(const void*, int);
};

}  // namespace vantor
