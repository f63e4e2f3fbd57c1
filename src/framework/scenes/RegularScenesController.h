#pragma once

#include "framework/scenes/HeldScenes.h"
#include "framework/scenes/ScenesController.h"

namespace vantor {

// The controller of the scenes that the project lists.
class RegularScenesController : public IScenesController {
 public:
  void Persist(engine::SceneObject& object) override { _scenes->Persist(object); }
  // Also the active scene, when somebody else loaded it.
  void SetPersistentScene(const std::string& name) override { _scenes->SetPersistent(name); }

  engine::Task<> TransitionToScene(std::string name) override;
  engine::Task<> LoadScene(std::string name, bool additive, bool setAsActiveScene) override;
  engine::Task<> UnloadScene(std::string name) override;
  engine::Ptr<engine::SceneLoading> TransitionToSceneAsync(std::string name) override;
  engine::Ptr<engine::SceneLoading> LoadSceneAsync(std::string name, bool additive, bool setAsActiveScene) override;
  engine::Task<> UnloadSceneAsync(std::string name) override;
  void Dispose() override { _scenes->Clear(); }

 private:
  // False for one that is there already. It still becomes the active one when that is wanted, since a switch can have
  // failed halfway.
  bool CanLoadScene(const std::string& name, bool setAsActiveScene) const;
  bool CanUnloadScene(const std::string& name) const;
  // Roots that come to the previous scene meanwhile go along.
  engine::Ptr<engine::SceneLoading> Load(std::string name, bool additive, bool setAsActiveScene,
                                         engine::Ptr<engine::Scene> previous);
  engine::Task<> Finish(engine::Ptr<engine::SceneLoading> loading, LateRoots late, bool setAsActiveScene);

  engine::Ptr<HeldScenes> _scenes = engine::New<HeldScenes>();
};

}  // namespace vantor
