/*
 * Keeps the entries in a list, in order of arrival, and beside it a hash set of list iterators
 * that finds them by key. Both hold the same entries between calls, so a change has to reach both.
 * New entries come in through try_emplace, whether a constructor, operator[], insert or
 * insert_or_assign was called. List nodes stay where they are, which keeps the iterators in the
 * index good while other entries come and go.
 */
#pragma once

#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_set>
#include <utility>

#include "engine/base/Error.h"

namespace vantor {

// A hash map that enumerates its entries in the order in which their keys came. References to an entry hold until it is
// erased. Texts are looked up without a copy.
template <class K, class V>
class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<const K, V>;
  using iterator = typename std::list<value_type>::iterator;
  using const_iterator = typename std::list<value_type>::const_iterator;
  using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) : OrderedMap(entries.begin(), entries.end()) {}
  template <class Iterator>
  OrderedMap(Iterator first, Iterator last) {
    insert(end(), first, last);
  }
  // A copied index would hold iterators into the other map's list, so the entries are inserted
  // anew.
  OrderedMap(const OrderedMap& other) : OrderedMap(other.begin(), other.end()) {}
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    // Swapping lists leaves the iterators to their nodes valid, so the index still fits the list
    // it travels with.
    _entries.swap(other._entries);
    _index.swap(other._index);
  }

  iterator begin() noexcept { return _entries.begin(); }
  iterator end() noexcept { return _entries.end(); }
  const_iterator begin() const noexcept { return _entries.begin(); }
  const_iterator end() const noexcept { return _entries.end(); }
  size_t size() const noexcept { return _entries.size(); }
  bool empty() const noexcept { return _entries.empty(); }
  void reserve(size_t count) { _index.reserve(count); }
  void clear() noexcept {
    _index.clear();
    _entries.clear();
  }

  iterator find(Key key) {
    const auto found = _index.find(key);
    return found != _index.end() ? *found : end();
  }
  const_iterator find(Key key) const { return const_cast<OrderedMap*>(this)->find(key); }
  bool contains(Key key) const { return _index.contains(key); }
  V& at(Key key) {
    const iterator found = find(key);
    if (found == end()) throw engine::KeyNotFoundError("The given key was not present in the dictionary.");
    return found->second;
  }
  const V& at(Key key) const { return const_cast<OrderedMap*>(this)->at(key); }
  // A missing key gets a value-initialised V, which is 0 for an int.
  V& operator[](Key key) { return try_emplace(K(key)).first->second; }

  template <class... Args>
  std::pair<iterator, bool> try_emplace(K key, Args&&... args) {
    // Looked up before anything is built, so for a known key the arguments are left unmoved.
    if (const iterator found = find(key); found != end()) return {found, false};
    const iterator entry = _entries.emplace(end(), std::piecewise_construct, std::forward_as_tuple(std::move(key)),
                                            std::forward_as_tuple(std::forward<Args>(args)...));
    try {
      _index.insert(entry);
    } catch (...) {
      // The index may fail to allocate. Without this the list would show an entry that find can't
      // reach.
      _entries.erase(entry);
      throw;
    }
    return {entry, true};
  }
  std::pair<iterator, bool> insert_or_assign(K key, V value) {
    const iterator found = find(key);
    if (found == end()) return try_emplace(std::move(key), std::move(value));
    // The entry keeps its place: with a and b stored, assigning a again still enumerates a, b.
    found->second = std::move(value);
    return {found, false};
  }
  // Those whose keys are new, after all others.
  template <class Iterator>
  void insert(const_iterator, Iterator first, Iterator last) {
    // The position is ignored, and of two equal keys the first one wins.
    for (; first != last; ++first) try_emplace(first->first, first->second);
  }
  iterator erase(iterator entry) {
    // The index goes first, because it reads the key through the iterator to find the slot.
    _index.erase(entry);
    return _entries.erase(entry);
  }
  size_t erase(Key key) {
    const iterator found = find(key);
    if (found == end()) return 0;
    erase(found);
    return 1;
  }

 private:
  struct Hash {
    using is_transparent = void;
    // Has to match the hash of the entry that holds the key. The standard gives a std::string and
    // a std::string_view of the same text equal hashes.
    size_t operator()(Key key) const { return std::hash<std::remove_cvref_t<Key>>()(key); }
    size_t operator()(iterator entry) const { return (*this)(Key(entry->first)); }
  };
  struct Equal {
    using is_transparent = void;
    // Compares places, not keys, so the set itself would accept a second entry with an equal key.
    // The lookup in try_emplace prevents that.
    bool operator()(iterator a, iterator b) const { return a == b; }
    bool operator()(Key key, iterator entry) const { return key == entry->first; }
    bool operator()(iterator entry, Key key) const { return key == entry->first; }
  };

  std::list<value_type> _entries;
  std::unordered_set<iterator, Hash, Equal> _index;
};

}  // namespace vantor

// Fields of this type are stored like those of std::map, in the map's own order.
namespace engine {
template <class T>
struct ValueTypeFor;
template <class M>
struct MapType;
template <class K, class V>
struct ValueTypeFor<vantor::OrderedMap<K, V>> : MapType<vantor::OrderedMap<K, V>> {};
}  // namespace engine
