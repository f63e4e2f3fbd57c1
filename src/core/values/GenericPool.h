#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "core/values/OrderedMap.h"
#include "engine/base/Shared.h"

// Things that come and go often, kept for the next use with the memory that they have. From any thread.
namespace vantor {

// Hands out what was returned last, and new items when nothing is left. Items are values, or objects by Ptr.
template <class T>
class GenericPool {
 public:
  // Prepares a returned item for its next use, and answers the one to keep.
  using ClearingMethod = std::function<T(T)>;
  explicit GenericPool(ClearingMethod clearingMethod, int defaultCapacity = 16)
      : _clearingMethod(std::move(clearingMethod)) {
    _pool.reserve(static_cast<size_t>(defaultCapacity));
  }
  virtual ~GenericPool() = default;

  T GetOne() {
    {
      std::lock_guard lock(_mutex);
      if (!_pool.empty()) {
        T item = std::move(_pool.back());
        _pool.pop_back();
        return item;
      }
    }
    return GetNewInstance();
  }
  // An absent one is ignored.
  void ReturnOne(T returnedItem) {
    if constexpr (requires { returnedItem == nullptr; }) {
      if (returnedItem == nullptr) return;
    }
    T item = _clearingMethod(std::move(returnedItem));
    std::lock_guard lock(_mutex);
    _pool.push_back(std::move(item));
  }

 protected:
  virtual T GetNewInstance() {
    if constexpr (requires { engine::New<typename T::element_type>(); }) {
      return engine::New<typename T::element_type>();
    } else {
      return T();
    }
  }

 private:
  ClearingMethod _clearingMethod;
  std::mutex _mutex;
  std::vector<T> _pool;
};

template <class Collection>
class CollectionPool : public GenericPool<Collection> {
 public:
  explicit CollectionPool(int defaultCapacity, int poolDefaultCapacity = 16)
      : GenericPool<Collection>(&Cleared, poolDefaultCapacity), _defaultCapacity(defaultCapacity) {}

  Collection GetCopyOf(const Collection& source) {
    Collection copy = this->GetOne();
    copy.insert(copy.end(), source.begin(), source.end());
    return copy;
  }

 protected:
  Collection GetNewInstance() override {
    Collection collection;
    collection.reserve(static_cast<size_t>(_defaultCapacity));
    return collection;
  }

 private:
  static Collection Cleared(Collection collection) {
    collection.clear();
    return collection;
  }
  int _defaultCapacity;
};

template <class T>
using ListPool = CollectionPool<std::vector<T>>;
template <class K, class V>
using DictPool = CollectionPool<OrderedMap<K, V>>;

}  // namespace vantor
