#pragma once

#include "framework/scenes/HeldScenes.h"
#include "framework/scenes/ScenesController.h"

namespace vantor {

// The controller of scenes by address, which bring their address as their name. They may come from elsewhere than the
// project's list. What doesn't wait for one scene to go before the next one comes isn't implemented.
class AddressablesScenesController : public IScenesController {
 public:
  void Persist(engine::SceneObject& object) override { _scenes->Persist(object); }
  // Only one that this controller loaded.
  void SetPersistentScene(const std::string& address) override { _scenes->SetPersistent(address, false); }

  engine::Task<> TransitionToScene(std::string address) override;
  engine::Task<> LoadScene(std::string address, bool additive, bool setAsActiveScene) override;
  engine::Task<> UnloadScene(std::string address) override;
  engine::Ptr<engine::SceneLoading> TransitionToSceneAsync(std::string address) override;
  engine::Ptr<engine::SceneLoading> LoadSceneAsync(std::string address, bool additive, bool setAsActiveScene) override;
  engine::Task<> UnloadSceneAsync(std::string address) override;
  void Dispose() override { _scenes->Clear(); }

 private:
  engine::Ptr<HeldScenes> _scenes = engine::New<HeldScenes>();
};

}  // namespace vantor
