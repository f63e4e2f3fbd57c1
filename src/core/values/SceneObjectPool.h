/*
 * Hands out components from a stack and takes them back. Populate clones the template, links each
 * copy to the pool and calls OnCreated. Get takes the top copy and calls OnSpawned, and ReturnMe
 * leads to Return, which calls OnReturned and stacks the copy again. The copy returned last is the
 * first to be tried next.
 */
#pragma once

#include <vector>

#include "engine/base/LogConsole.h"
#include "engine/scene/SceneObject.h"

// Copies of a template that wait for their next use. What that means for their looks is up to the component.
namespace vantor {

class APoolableComponent;

class AObjectPool : public engine::Shared {
 public:
  virtual void Return(APoolableComponent* objectInstance) = 0;
};

class APoolableComponent : public engine::Component {
 public:
  void SetPool(AObjectPool* pool) { _pool = pool; }
  void ReturnMe() { _pool->Return(this); }
  virtual void OnCreated() = 0;
  virtual void OnSpawned() = 0;
  virtual void OnReturned() = 0;

 private:
  engine::Ref<AObjectPool> _pool;
};

template <class T>
class SceneObjectPool : public AObjectPool {
 public:
  // The increment is raised to at least 1, since Get would otherwise find nothing to pop after
  // refilling an empty stack.
  SceneObjectPool(const T& prefab, engine::Transform& container, int initialSize = 10, int resizeIncrement = 1)
      : _prefab(&prefab), _container(&container), _resizeIncrement(std::max(1, resizeIncrement)) {
    Populate(initialSize);
  }

  engine::Ref<T> Get() {
    while (true) {
      if (_availableStack.empty()) Populate(_resizeIncrement);
      const engine::Ref<T> instance = _availableStack.back();
      _availableStack.pop_back();
      if (!instance) continue;  // destroyed meanwhile
      instance->OnSpawned();
      return instance;
    }
  }
  void Return(APoolableComponent* objectInstance) override {
    T* instance = dynamic_cast<T*>(objectInstance);
    // The cast gives null for a null argument or another type. These and a destroyed instance are
    // logged and not stacked.
    if (instance == nullptr || !instance->IsAlive()) {
      engine::LogError("Trying to return object with wrong type!");
      return;
    }
    instance->OnReturned();
    _availableStack.push_back(instance);
  }

 private:
  void Populate(int amount) {
    for (int i = 0; i < amount; ++i) {
      const engine::Ref<T> instance = engine::SceneObject::Instantiate(*_prefab, _container.Get());
      // Linked first, so the pool is known by the time OnCreated runs.
      instance->SetPool(this);
      instance->OnCreated();
      _availableStack.push_back(instance);
    }
  }

  engine::Ref<const T> _prefab;
  engine::Ref<engine::Transform> _container;
  int _resizeIncrement;
  std::vector<engine::Ref<T>> _availableStack;
};

}  // namespace vantor
