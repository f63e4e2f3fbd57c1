#pragma once

#include "framework/scenes/CoroutineRunner.h"
#include "framework/scenes/HeldScenes.h"

namespace vantor {

// Scenes for callers that wait with callbacks; others use the scenes service. What it refuses is logged, and the
// callback is called all the same, so that a chain goes on.
class ISceneManagementService : public engine::Shared {
 public:
  using Callback = std::function<void()>;

  const engine::Ptr<engine::Scene>& ActiveScene() const { return engine::SceneWorld::Current().Active(); }
  virtual void Persist(engine::SceneObject& objectToPersist) = 0;
  virtual void SetPersistentScene(const std::string& name) = 0;
  virtual void TransitionToScene(std::string name, Callback callback = {}) = 0;
  virtual void LoadScene(std::string name, bool additive, bool setActive, Callback callback = {}) = 0;
  virtual void UnloadScene(std::string name, Callback callback = {}) = 0;
  virtual void Dispose() = 0;
};

// For the scenes that the project lists. One that isn't loaded additively takes the place of all, the persistent one
// included.
class SceneManagementService : public ISceneManagementService {
 public:
  void Persist(engine::SceneObject& objectToPersist) override { _scenes->Persist(objectToPersist); }
  void SetPersistentScene(const std::string& name) override { _scenes->SetPersistent(name); }
  void TransitionToScene(std::string name, Callback callback = {}) override;
  void LoadScene(std::string name, bool additive, bool setActive, Callback callback = {}) override;
  void UnloadScene(std::string name, Callback callback = {}) override;
  void Dispose() override;

 private:
  engine::Task<> Load(std::string name, bool additive, bool setActive, Callback callback);
  engine::Task<> Unload(engine::Ptr<engine::Scene> scene, Callback callback);

  engine::Ptr<HeldScenes> _scenes = engine::New<HeldScenes>();
  CoroutineRunner _coroutineRunner;
};

}  // namespace vantor
