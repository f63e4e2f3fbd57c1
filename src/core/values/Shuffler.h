#pragma once

#include "core/values/ListExtension.h"

namespace vantor {

// Deals the elements of a set in random order, pass after pass. The one that ended a pass sits the next one out.
template <class T>
class Shuffler {
 public:
  explicit Shuffler(std::vector<T> elements = {}, engine::Random& random = engine::SharedRandom())
      : _allItems(std::move(elements)), _random(random) {}

  int PoolCount() const { return static_cast<int>(_pool.size()); }
  bool IsPoolEmpty() const { return _pool.empty(); }
  const std::vector<T>& GetAllPossibleValues() const { return _allItems; }

  // From the next pass on.
  void Add(T element) { _allItems.push_back(std::move(element)); }
  // In this pass only.
  void AddRange(const std::vector<T>& elements) { _pool.insert(_pool.end(), elements.begin(), elements.end()); }

  T GetNext() {
    if (IsPoolEmpty()) PopulatePool();
    return PopRandomElement();
  }
  T PopRandomElement() {
    if (IsPoolEmpty()) throw engine::ArgumentError("List of elements is empty !");
    const auto picked = _pool.begin() + _random.Range(0, PoolCount());
    T element = std::move(*picked);
    _pool.erase(picked);
    if (IsPoolEmpty()) _last = element;
    return element;
  }
  // All that is left of this pass, or of the next one when it has ended.
  std::vector<T> DealAll() {
    if (IsPoolEmpty()) PopulatePool();
    std::vector<T> dealt;
    while (!IsPoolEmpty()) dealt.push_back(PopRandomElement());
    return dealt;
  }
  void PopulatePool() {
    _pool = _allItems;
    if (PoolCount() > 1) RemoveLastFromPool();
  }
  void RemoveLastFromPool() {
    const auto last = std::find(_pool.begin(), _pool.end(), _last);
    if (last != _pool.end()) _pool.erase(last);
    _last.reset();
  }

 private:
  std::vector<T> _allItems, _pool;
  std::optional<T> _last;
  engine::Random& _random;
};

}  // namespace vantor
