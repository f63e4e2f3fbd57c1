#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "engine/base/Task.h"

namespace vantor {

// Keeps objects for their next use, where making one takes time. T is what refers to an object: a Ref or a Ptr. Who
// asks while others still wait gets an object of its own.
template <class T>
class AsyncObjectPool : public engine::Shared {
 public:
  using CreateFunc = std::function<engine::Task<T>()>;
  using Action = std::function<void(const T&)>;

  // Up to `maxSize` unused objects are kept; what is given back beyond them is destroyed. The check refuses objects
  // that are there already. All actions may be absent.
  AsyncObjectPool(CreateFunc createFunc, Action actionOnGet, Action actionOnRelease, Action actionOnDestroy,
                  bool collectionCheck, int defaultCapacity, int maxSize)
      : m_CreateFunc(std::move(createFunc)),
        m_ActionOnGet(std::move(actionOnGet)),
        m_ActionOnRelease(std::move(actionOnRelease)),
        m_ActionOnDestroy(std::move(actionOnDestroy)),
        m_MaxSize(maxSize),
        m_CollectionCheck(collectionCheck) {
    if (!m_CreateFunc) throw engine::ArgumentNullError("createFunc");
    if (maxSize <= 0) throw engine::ArgumentError("Max Size must be greater than 0", "maxSize");
    m_List.reserve(static_cast<size_t>(std::max(defaultCapacity, 0)));
  }

  // The object that was given back last, or a new one.
  engine::Task<T> Get() {
    T element;
    if (m_List.empty()) {
      element = co_await m_CreateFunc();
      ++_countAll;
    } else {
      element = std::move(m_List.back());
      m_List.pop_back();
    }
    if (m_ActionOnGet) m_ActionOnGet(element);
    co_return element;
  }

  void Release(const T& element) {
    if (m_CollectionCheck && std::find(m_List.begin(), m_List.end(), element) != m_List.end()) {
      throw engine::InvalidOperationError("Trying to release an object that has already been released to the pool.");
    }
    if (m_ActionOnRelease) m_ActionOnRelease(element);
    if (CountInactive() < m_MaxSize) {
      m_List.push_back(element);
    } else if (m_ActionOnDestroy) {
      m_ActionOnDestroy(element);
    }
  }

  // Destroys the unused objects, and forgets those that are in use.
  void Clear() {
    const std::vector<T> unused = std::exchange(m_List, {});
    _countAll = 0;
    if (!m_ActionOnDestroy) return;
    for (const T& element : unused) m_ActionOnDestroy(element);
  }
  void Dispose() { Clear(); }

  int CountAll() const noexcept { return _countAll; }  // made since the beginning or the last Clear
  int CountActive() const noexcept { return _countAll - CountInactive(); }
  int CountInactive() const noexcept { return static_cast<int>(m_List.size()); }

 private:
  std::vector<T> m_List;
  CreateFunc m_CreateFunc;
  Action m_ActionOnGet, m_ActionOnRelease, m_ActionOnDestroy;
  int m_MaxSize;
  bool m_CollectionCheck;
  int _countAll = 0;
};

}  // namespace vantor
