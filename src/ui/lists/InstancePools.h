#pragma once

#include <map>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace vantor {

// Copies of templates that a list has made and doesn't show. T is the component by which the list knows them.
template <class T>
class InstancePools {
 public:
  using Instance = engine::Ref<T>;

  // Whether the template is new here.
  bool Open(const Instance& prefab) {
    Pool& pool = _pools[prefab.Get()];
    if (pool.prefab) return false;
    Empty(pool);  // of a template that has gone, and whose place in memory this one has
    pool.prefab = prefab;
    return true;
  }
  // The one that has been here longest; none when there is none.
  Instance Take(const Instance& prefab) {
    std::vector<Instance>& idle = _pools[prefab.Get()].idle;
    Instance instance;
    while (!instance && !idle.empty()) {  // somebody may have destroyed some
      instance = std::move(idle.front());
      idle.erase(idle.begin());
    }
    return instance;
  }
  void Return(const Instance& prefab, Instance instance) {
    if (!prefab) return Destroy(engine::Ref(&instance->Owner()));  // nobody will ask for it
    _pools[prefab.Get()].idle.push_back(std::move(instance));
  }
  template <class Condition>
  void CloseIf(const Condition& condition) {
    for (auto entry = _pools.begin(); entry != _pools.end();) {
      if (!condition(entry->first)) {
        ++entry;
        continue;
      }
      Empty(entry->second);
      entry = _pools.erase(entry);
    }
  }

 private:
  struct Pool {
    Instance prefab;
    std::vector<Instance> idle;
  };
  static void Empty(Pool& pool) {
    for (const Instance& instance : pool.idle) {
      if (instance) Destroy(engine::Ref(&instance->Owner()));
    }
    pool.idle.clear();
  }

  std::map<const T*, Pool> _pools;
};

}  // namespace vantor
