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

 protected:
  virtual engine::Task<> Load(std::string name, bool additive, bool setActive, Callback callback);
  void Unload(const std::string& name, bool isPersistent, std::string_view advice, const Callback& callback);

  engine::Ptr<HeldScenes> _scenes = engine::New<HeldScenes>();

 private:
  engine::Task<> Unload(engine::Ptr<engine::Scene> scene, Callback callback);

  CoroutineRunner _coroutineRunner;
};

// For scenes by address. The persistent one stays whatever is loaded, and has to be one that this service loaded.
class AddressablesSceneManagementService : public SceneManagementService {
 public:
  using SceneManagementService::Persist;
  void Persist(engine::Component& component) { Persist(component.Owner()); }
  void SetPersistentScene(const std::string& address) override { _scenes->SetPersistent(address, false); }
  void UnloadScene(std::string address, Callback callback = {}) override;
  // Disposes of everything in the service locator, and begins anew with the project's first scene.
  static void RestartGame();

 private:
  engine::Task<> Load(std::string address, bool additive, bool setActive, Callback callback) override;
};

}  // namespace vantor
