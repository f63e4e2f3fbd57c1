#pragma once

#include "core/services/ServicesManager.h"
#include "core/values/OrderedMap.h"

namespace engine {
class CameraBrain;
}

namespace vantor {

class CameraHandle;

// Knows the cameras of the loaded scenes by their names, and lays additive ones over the main one.
class CameraService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* kEmitter = "CameraService";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override { return {}; }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  const engine::Ref<CameraHandle>& MainCamera() const noexcept { return _mainCamera; }
  const engine::Ref<CameraHandle>& UICamera() const noexcept { return _uiCamera; }
  const engine::Ref<engine::CameraBrain>& BrainComponent() const noexcept { return _brainComponent; }

  // The last one of a name counts.
  void RegisterCamera(CameraHandle& handle);
  void UnregisterCamera(CameraHandle& handle);

  // None, after a word to the log, for an unknown name.
  engine::Ref<CameraHandle> GetCamera(std::string_view name) const;
  // That with the highest priority; the main one where others don't have more.
  engine::Ref<CameraHandle> GetCurrentCamera() const;

  void SetCameraAdditive(std::string_view name);
  void RemoveCameraAdditive(std::string_view name);
  // Makes the main camera's stack that of the additive ones, the lowest priority first.
  void UpdateStackedCameras();

 private:
  void RemoveStacked(const engine::Ref<CameraHandle>& handle);

  engine::Ref<CameraHandle> _mainCamera, _uiCamera;
  engine::Ref<engine::CameraBrain> _brainComponent;
  OrderedMap<std::string, engine::Ref<CameraHandle>> _registeredCameras;
  std::vector<engine::Ref<CameraHandle>> _stackedCameras;
};

}  // namespace vantor
