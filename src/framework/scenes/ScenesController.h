#pragma once

#include "engine/scene/Scene.h"

namespace vantor {

// Switches scenes by name. A scene that isn't loaded additively takes the place of all others that the controller
// loaded, but for the persistent one. What it can't do is logged and left.
class IScenesController : public engine::Shared {
 public:
  const engine::Ptr<engine::Scene>& ActiveScene() const { return engine::SceneWorld::Current().Active(); }
  // Moves a root to the persistent scene.
  virtual void Persist(engine::SceneObject& object) = 0;
  virtual void SetPersistentScene(const std::string& name) = 0;

  // End when the switch is done. Roots that came to the previous scene while the new one was loading go over to it when
  // it becomes the active one.
  virtual engine::Task<> TransitionToScene(std::string name) = 0;
  virtual engine::Task<> LoadScene(std::string name, bool additive, bool setAsActiveScene) = 0;
  virtual engine::Task<> UnloadScene(std::string name) = 0;

  // The same at once, without waiting for one scene to go before the next one comes. They answer the engine's
  // operation, or none when there is nothing to do.
  virtual engine::Ptr<engine::SceneLoading> TransitionToSceneAsync(std::string name) = 0;
  virtual engine::Ptr<engine::SceneLoading> LoadSceneAsync(std::string name, bool additive, bool setAsActiveScene) = 0;
  virtual engine::Task<> UnloadSceneAsync(std::string name) = 0;

  // Forgets all scenes, which stay.
  virtual void Dispose() = 0;
};

}  // namespace vantor
