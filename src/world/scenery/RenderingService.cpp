/*
 * Switches the main camera to settings that draw nothing while pause tokens are out, and back when
 * they are gone. The token factory reports each change of state to OnPausingStateChanged, which
 * keeps the earlier settings in between.
 */
#include "world/scenery/RenderingService.h"

#include "engine/types/Describe.h"

namespace vantor {

void RenderingService::Describe(engine::TypeBuilder& type) { type.Class<RenderingService>().Base<IService>(); }

RenderingService::RenderingService()
    : _pauseRenderingTokens([this](bool isPaused) { OnPausingStateChanged(isPaused); }) {}

engine::Task<ServiceInitializationResponse> RenderingService::AsyncInit() {
  co_return ServiceInitializationResponse::Success;
}

RenderingService::CameraSettings RenderingService::SettingsOf(const engine::Camera& camera) {
  return {camera.CullingMask(), camera.ClearFlags(), camera.ShowsShadows()};
}

void RenderingService::Apply(const CameraSettings& settings, engine::Camera& camera) {
  camera.SetCullingMask(settings.cullingMask);
  camera.SetClearFlags(settings.clearFlags);
  camera.SetShowsShadows(settings.showsShadows);
}

void RenderingService::OnPausingStateChanged(bool isPaused) {
  if (isPaused) {
    if (!_camera) _camera = engine::Camera::Main();
    if (!_camera) return;
    // The settings must be read before the empty ones are applied, or there would be nothing to go
    // back to.
    _lastGameplayCameraSettings = SettingsOf(*_camera);
    Apply({}, *_camera);
  } else if (_lastGameplayCameraSettings && _camera) {
    Apply(*_lastGameplayCameraSettings, *_camera);
    // Emptying the copy keeps a later call from applying old settings twice.
    _lastGameplayCameraSettings.reset();
  }
}

}  // namespace vantor
