#pragma once

#include <functional>
#include <vector>

#include "engine/base/Task.h"
#include "engine/scene/SceneObject.h"

namespace vantor {

// Runs routines for objects that are no components, on a scene object of its own that outlasts every switch of scenes.
// They end with this runner.
class CoroutineRunner {
 public:
  using Routine = std::function<engine::Task<>()>;

  CoroutineRunner();
  ~CoroutineRunner() { Dispose(); }
  CoroutineRunner(const CoroutineRunner&) = delete;
  CoroutineRunner& operator=(const CoroutineRunner&) = delete;

  // None without a requester, and after Dispose.
  engine::TaskBase StartCoroutine(const engine::Shared* requester, const Routine& routine);
  // Only a routine of this requester.
  void StopCoroutine(const engine::Shared* requester, const engine::TaskBase& routine);
  void StopAllCoroutines(const engine::Shared* requester);
  void Dispose();

 private:
  struct Running {
    engine::Ref<const engine::Shared> requester;
    engine::TaskBase routine;
  };
  template <class F>
  void StopIf(F&& isMeant);

  engine::Ref<engine::Component> _runner;
  std::vector<Running> _running;
};

}  // namespace vantor
