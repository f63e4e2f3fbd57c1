/*
 * Keeps the registered handles by name and, apart from them, a list of additive ones sorted by
 * priority, from which the main camera's stack is filled. Handles register and unregister
 * themselves as they are switched on and off, in any order. The additive list therefore outlives a
 * missing main camera, and is laid over the next one that registers.
 */
#include "world/cameras/CameraService.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/base/LogConsole.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "world/cameras/CameraHandle.h"

namespace vantor {

void CameraService::Describe(engine::TypeBuilder& type) {
  type.Class<CameraService>().Base<IService>().Base<IServiceWithDependencies>();
}

engine::Task<ServiceInitializationResponse> CameraService::AsyncInit() {
  co_return ServiceInitializationResponse::Success;
}

void CameraService::ResetService() {
  _mainCamera = _uiCamera = nullptr;
  _brainComponent = nullptr;
  _registeredCameras.clear();
  _stackedCameras.clear();
}

void CameraService::RegisterCamera(CameraHandle& handle) {
  // This comes first because SetCameraAdditive below finds the handle by its name.
  _registeredCameras[handle.CameraName()] = engine::Ref(&handle);
  if (handle.IsUICamera()) _uiCamera = engine::Ref(&handle);
  if (const auto brain = handle.Get<engine::CameraBrain>()) _brainComponent = brain;
  if (handle.IsAdditive()) {
    SetCameraAdditive(handle.CameraName());
  } else if (handle.IsMainCamera()) {
    _mainCamera = engine::Ref(&handle);
    // Additive cameras that came before the main one have waited in the list, and enter its stack
    // now.
    UpdateStackedCameras();
  }
}

void CameraService::UnregisterCamera(CameraHandle& handle) {
  const engine::Ref<CameraHandle> leaving(&handle);
  // When the main camera itself leaves, it is forgotten before RemoveStacked, which then leaves
  // its stack untouched.
  if (_mainCamera == leaving) _mainCamera = nullptr;
  if (_uiCamera == leaving) _uiCamera = nullptr;
  RemoveStacked(leaving);
  // Its name may belong to a newer one.
  const auto entry = _registeredCameras.find(handle.CameraName());
  if (entry != _registeredCameras.end() && entry->second == leaving) _registeredCameras.erase(entry);
}

engine::Ref<CameraHandle> CameraService::GetCamera(std::string_view name) const {
  const auto entry = _registeredCameras.find(name);
  if (entry != _registeredCameras.end()) return entry->second;
  ZelLog::Error(kEmitter, "Camera with name " + std::string(name) + " not found.");
  return {};
}

engine::Ref<CameraHandle> CameraService::GetCurrentCamera() const {
  engine::Ref<CameraHandle> best = _mainCamera;
  int priority = best ? best->Priority() : -1;
  for (const auto& [name, handle] : _registeredCameras) {
    // Only a strictly higher priority takes over: with the main camera at 10, another at 10 loses
    // and one at 11 wins.
    if (handle->Priority() <= priority) continue;
    best = handle;
    priority = handle->Priority();
  }
  // Negative priorities never displace the main camera, and without one the result is empty.
  return priority < 0 ? _mainCamera : best;
}

void CameraService::SetCameraAdditive(std::string_view name) {
  const engine::Ref<CameraHandle> handle = GetCamera(name);
  if (!handle) return;
  if (handle->IsMainCamera()) return engine::LogError("Can not set main camera as additive.");
  // The stack holds real cameras, so a handle with only a virtual one has nothing to put there.
  if (!handle->Camera()) return engine::LogError("Can not set virtual camera as additive.");
  // A camera that is already additive is taken out first, so a second call moves it rather than
  // doubling it. Its new place is after those of equal priority: a 3 goes between 1 and 5.
  std::erase(_stackedCameras, handle);
  const auto place = std::ranges::upper_bound(_stackedCameras, handle->AdditivePriority(), {},
                                              [](const auto& stacked) { return stacked->AdditivePriority(); });
  _stackedCameras.insert(place, handle);
  UpdateStackedCameras();
}

void CameraService::RemoveCameraAdditive(std::string_view name) {
  const engine::Ref<CameraHandle> handle = GetCamera(name);
  if (!handle) return;
  if (!handle->Camera()) return ZelLog::Error(kEmitter, "virtual camera can not be additive.");
  RemoveStacked(handle);
}

void CameraService::RemoveStacked(const engine::Ref<CameraHandle>& handle) {
  if (std::erase(_stackedCameras, handle) > 0 && _mainCamera)
    std::erase(_mainCamera->Camera()->Stack(), handle->Camera());
}

void CameraService::UpdateStackedCameras() {
  // With no additive cameras the main camera's stack stays as it is, so one set up by other means
  // isn't cleared.
  if (!_mainCamera || _stackedCameras.empty()) return;
  auto& stack = _mainCamera->Camera()->Stack();
  stack.clear();
  for (const auto& handle : _stackedCameras) stack.push_back(handle->Camera());
}

}  // namespace vantor
