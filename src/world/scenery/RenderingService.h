#pragma once

#include "core/services/ServicesManager.h"
#include "engine/picture/Camera.h"
#include "framework/tokens/Tokens.h"

namespace vantor {

// Spares the main camera its work while something covers all that it shows.
class RenderingService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);
  RenderingService();

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _pauseRenderingTokens.Clear(); }

  // As long as a token lives the camera draws nothing. Afterwards it is as it was.
  engine::Ptr<IToken> PauseGameplayRendering() { return _pauseRenderingTokens.RequestToken(); }

 private:
  struct CameraSettings {
    int cullingMask = 0;
    engine::CameraClear clearFlags = engine::CameraClear::Nothing;
    bool showsShadows = false;
  };
  static CameraSettings SettingsOf(const engine::Camera& camera);
  static void Apply(const CameraSettings& settings, engine::Camera& camera);
  void OnPausingStateChanged(bool isPaused);

  TokenFactory _pauseRenderingTokens;
  engine::Ref<engine::Camera> _camera;
  std::optional<CameraSettings> _lastGameplayCameraSettings;
};

}  // namespace vantor
