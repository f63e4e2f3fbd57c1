/*
 * Ties a scene's camera to the camera service: waking finds the camera components, enabling starts
 * a routine that registers the handle, and disabling takes it out again. Zoom and shake run as
 * routines on the handle over several frames. Where there is a virtual camera, zoom, priority and
 * shake go to it, otherwise zoom and shake act on the real camera or its transform.
 */
#include "world/cameras/CameraHandle.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "world/cameras/CameraService.h"

namespace vantor {

void CameraHandle::Describe(engine::TypeBuilder& type) {
  type.Class<CameraHandle>()
      .Base<engine::Component>()
      .Field("_isUICamera", &CameraHandle::_isUICamera)
      .Field("_isAdditive", &CameraHandle::_isAdditive)
      .Field("_additivePriority", &CameraHandle::_additivePriority)
      .Field("_cameraName", &CameraHandle::_cameraName)
      .Field("_camera", &CameraHandle::_camera)
      .Field("_virtualCamera", &CameraHandle::_virtualCamera);
}

// What content has set stays; only empty fields are filled from the object. The name has to be
// settled here, because it is the key under which the service stores the handle.
void CameraHandle::OnWake() {
  if (_cameraName.empty()) _cameraName = Name();
  if (!_camera) _camera = Get<engine::Camera>();
  if (!_virtualCamera) _virtualCamera = Get<engine::VirtualCamera>();
  if (!_camera && !_virtualCamera) {
    ZelLog::Error(CameraService::kEmitter, "[CameraHandle] Camera handler needs a camera or virtual camera component",
                  this);
  }
}

void CameraHandle::OnEnable() { StartRoutine(&CameraHandle::Register).Forget(); }

// A scene can be enabled before the service exists, so this looks again each frame until it does.
engine::Task<> CameraHandle::Register() {
  engine::Ref<CameraService> service;
  while (!(service = TryGetService<CameraService>())) co_await engine::NextFrame();
  service->RegisterCamera(*this);
}

void CameraHandle::OnDisable() {
  if (const auto service = TryGetService<CameraService>()) service->UnregisterCamera(*this);
}

bool CameraHandle::IsMainCamera() const { return _camera && Owner().HasTag(engine::Camera::kMainTag); }

// The -1 is also where GetCurrentCamera begins its search without a main camera, so a handle
// without a virtual camera can't win there by priority.
int CameraHandle::Priority() const { return _virtualCamera ? _virtualCamera->Priority() : -1; }
void CameraHandle::SetPriority(int priority) {
  if (_virtualCamera) _virtualCamera->SetPriority(priority);
}

// SetZoomValue chooses its target in the same order, so a value read here can be written back.
// Keep the two alike.
float CameraHandle::ZoomValue() const {
  if (_virtualCamera) return _virtualCamera->ZoomScale();
  if (!_camera) return 0;
  return _camera->IsOrthographic() ? _camera->OrthographicSize() : _camera->FieldOfView();
}
void CameraHandle::SetZoomValue(float value) {
  if (_virtualCamera) {
    _virtualCamera->SetZoomScale(value);
  } else if (_camera && _camera->IsOrthographic()) {
    _camera->SetOrthographicSize(value);
  } else if (_camera) {
    _camera->SetFieldOfView(value);
  }
}

void CameraHandle::EnableCamera(bool enable) {
  if (_camera) _camera->SetEnabled(enable);
}

void CameraHandle::Zoom(float value, float time, std::function<void()> onFinished) {
  StartRoutine(&CameraHandle::RunZoom, value, time, std::move(onFinished)).Forget();
}

engine::Task<> CameraHandle::RunZoom(float value, float time, std::function<void()> onFinished) {
  const float start = ZoomValue();
  for (float elapsed = 0; elapsed < time; elapsed += engine::Time().delta) {
    SetZoomValue(engine::Lerp(start, value, elapsed / time));
    co_await engine::NextFrame();
  }
  // The last step in the loop falls short of the target, so the exact value is set here.
  SetZoomValue(value);
  if (onFinished) onFinished();
}

void CameraHandle::Shake(float time, float amplitude, float frequency) {
  StartRoutine(_virtualCamera ? &CameraHandle::Tremble : &CameraHandle::Jolt, time, amplitude, frequency).Forget();
}

engine::Task<> CameraHandle::Tremble(float time, float amplitude, float frequency) {
  _virtualCamera->SetNoiseAmplitude(amplitude);
  _virtualCamera->SetNoiseFrequency(frequency);
  co_await engine::Seconds(time);
  // The virtual camera may have been destroyed during the wait.
  if (!_virtualCamera) co_return;
  _virtualCamera->SetNoiseAmplitude(0);
  _virtualCamera->SetNoiseFrequency(0);
}

engine::Task<> CameraHandle::Jolt(float time, float amplitude, float pause) {
  const engine::Vector3 rest = Transform().LocalPosition();
  // A wait lasts at least a frame, so even a pause of 0 moves the time on and the loop ends. With
  // a time of 1 and a pause of 0.25 there are four jolts, given shorter frames.
  for (float elapsed = 0; elapsed < time; elapsed += std::max(pause, engine::Time().delta)) {
    // Each offset is taken from the resting place, not from the last jolt, so the camera doesn't
    // wander off.
    Transform().SetLocalPosition(rest + engine::SharedRandom().InsideUnitSphere() * amplitude);
    co_await engine::Seconds(pause);
  }
  Transform().SetLocalPosition(rest);
}

}  // namespace vantor
