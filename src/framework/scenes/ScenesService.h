/*
 * Offers scene switching as a service and hands each call to a controller that a setting chooses.
 * AsyncInit has to run before the switching methods are called, since they use the controller
 * unchecked.
 */
#pragma once

#include "core/services/Service.h"
#include "engine/content/DataAsset.h"
#include "framework/scenes/ScenesController.h"

namespace vantor {

// MakeController needs a case for each value and throws for one without.
ENGINE_ENUM(SCENES_CONTROLLER_TYPE, REGULAR, ADDRESSABLES);

// Read in AsyncInit alone, so a change takes effect when the service is initialized again.
class ScenesServiceSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  SCENES_CONTROLLER_TYPE ScenesControllerType() const { return _scenesControllerType; }

 private:
  // Stays REGULAR when the asset leaves the field out.
  SCENES_CONTROLLER_TYPE _scenesControllerType = SCENES_CONTROLLER_TYPE::REGULAR;
};

// Switches scenes around the persistent one, with the controller that the settings choose.
class ScenesService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // See IScenesController.
  void Persist(engine::SceneObject& object) { _scenesController->Persist(object); }
  void SetPersistentScene(const std::string& name) { _scenesController->SetPersistentScene(name); }
  engine::Task<> TransitionToScene(std::string name) { return _scenesController->TransitionToScene(std::move(name)); }
  engine::Task<> UnloadScene(std::string name) { return _scenesController->UnloadScene(std::move(name)); }
  engine::Task<> LoadScene(std::string name, bool additive, bool setAsActiveScene) {
    return _scenesController->LoadScene(std::move(name), additive, setAsActiveScene);
  }
  // The result can be empty, so callers have to check it before they wait for it.
  engine::Ptr<engine::SceneLoading> TransitionToSceneAsync(std::string name) {
    return _scenesController->TransitionToSceneAsync(std::move(name));
  }
  engine::Task<> UnloadSceneAsync(std::string name) { return _scenesController->UnloadSceneAsync(std::move(name)); }
  engine::Ptr<engine::SceneLoading> LoadSceneAsync(std::string name, bool additive, bool setAsActiveScene) {
    return _scenesController->LoadSceneAsync(std::move(name), additive, setAsActiveScene);
  }

 private:
  // Empty until AsyncInit, and kept by ResetService.
  engine::Ptr<IScenesController> _scenesController;
  // Lives from AsyncInit to ResetService.
  engine::Ref<engine::SceneObject> _commands;
};

}  // namespace vantor
