/*
 * Sets a level's fog and main light, at once or by blending over time. Ids and assets are resolved
 * to plain values, which go through Apply either directly or from the Blend routine. Apply records
 * them in _currentConfig, where the next blend starts. WeatherSpell lays its own values over the
 * last asset while it is enabled and then returns to that asset; LevelWeatherTester applies an
 * asset on demand.
 */
#include "world/biomes/LevelWeatherManager.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "configuration/game/Level_designConfigDTO.h"
#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/RenderSettings.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "progress/chapters/StagesService.h"

namespace vantor {

void LevelWeatherConfig::Describe(engine::TypeBuilder& type) {
  type.Class<LevelWeatherConfig>()
      .Field("fogColor", &LevelWeatherConfig::fogColor)
      .Field("fogStartDistance", &LevelWeatherConfig::fogStartDistance)
      .Field("fogEndDistance", &LevelWeatherConfig::fogEndDistance)
      .Field("mainLightColor", &LevelWeatherConfig::mainLightColor)
      .Field("mainLightIntensity", &LevelWeatherConfig::mainLightIntensity)
      .Field("mainLightRotation", &LevelWeatherConfig::mainLightRotation);
}

LevelWeatherConfig LevelWeatherConfig::Lerp(const LevelWeatherConfig& current, const LevelWeatherConfig& target,
                                            float t) {
  // Numbers and colors blend linearly: a fog end of 100 going to 200 is 125 at t = 0.25. The
  // rotation uses Slerp, which turns evenly along the arc.
  return {.fogColor = engine::Lerp(current.fogColor, target.fogColor, t),
          .fogStartDistance = engine::Lerp(current.fogStartDistance, target.fogStartDistance, t),
          .fogEndDistance = engine::Lerp(current.fogEndDistance, target.fogEndDistance, t),
          .mainLightColor = engine::Lerp(current.mainLightColor, target.mainLightColor, t),
          .mainLightIntensity = engine::Lerp(current.mainLightIntensity, target.mainLightIntensity, t),
          .mainLightRotation = engine::Slerp(current.mainLightRotation, target.mainLightRotation, t)};
}

void LevelWeatherConfigSO::Describe(engine::TypeBuilder& type) {
  type.Class<LevelWeatherConfigSO>().Base<engine::DataAsset>().Field("_config", &LevelWeatherConfigSO::_config);
}

void LevelWeatherManager::Describe(engine::TypeBuilder& type) {
  type.Class<LevelWeatherManager>()
      .Base<AManager>()
      .Field("_configSO", &LevelWeatherManager::_configSO)
      .Field("_blendingDuration", &LevelWeatherManager::_blendingDuration)
      .Field("_blendingCurve", &LevelWeatherManager::_blendingCurve)
      .Field("_cameraClippingDistanceFromFog", &LevelWeatherManager::_cameraClippingDistanceFromFog);
}

void LevelWeatherManager::OnWake() {
  // The light has to be found first, because Shown reads it below.
  const auto light = engine::SceneWorld::Current().FindByTag("MainLight");
  if (light) _mainLight = light->Get<engine::Light>();
  // An authored asset is only recorded here, not applied. Without one, what the scene shows is the
  // starting point, so the first blend doesn't jump.
  _currentConfig = _configSO ? _configSO->Config() : Shown();
}

engine::Task<> LevelWeatherManager::SetStageConfigAsync(bool immediate) {
  const StageConfigDTO* stage = _stagesService->GetCurrentStage(EStageVisibility::Actual).config;
  // A stage without a config gives an empty id, which SetConfigAsync ignores, so the weather stays
  // as it is.
  return SetConfigAsync(stage != nullptr ? stage->weatherId : std::string(), immediate);
}

engine::Task<> LevelWeatherManager::SetConfigAsync(std::string configId, bool immediate) {
  if (configId.empty()) co_return;
  const auto config =
      co_await AddressableAssetsUtility::LoadAssetAsync<LevelWeatherConfigSO>(std::move(configId), &Owner());
  // The object may have been destroyed during the load.
  if (IsDying()) co_return;
  // The overloads of SetConfig leave this field alone, so values set by a spell don't replace the
  // asset.
  _configSO = config;
  SetConfig(config, immediate);
}

void LevelWeatherManager::SetConfig(const engine::Ptr<LevelWeatherConfigSO>& asset, bool immediate) {
  if (asset) {
    SetConfig(asset->Config(), immediate);
  } else {
    ZEL_LOG(WARNING, "Attempted to set null LevelWeatherConfigSO.");
  }
}

void LevelWeatherManager::SetConfig(const LevelWeatherConfig& config, bool immediate) {
  // A blend still running would overwrite the new values in the next frame. The values it has
  // reached stay in _currentConfig, so a new blend goes on from there.
  StopRoutine(_blending);
  if (immediate) {
    Apply(config);
  } else {
    _blending = StartRoutine(&LevelWeatherManager::Blend, config);
  }
}

LevelWeatherConfig LevelWeatherManager::Shown() const {
  const engine::RenderSettings& air = engine::RenderSettings::Current();
  // Without a main light its part keeps these defaults. They do no harm, since ApplyLight returns
  // early in that case.
  LevelWeatherConfig config{air.fogColor, air.fogStartDistance, air.fogEndDistance, {}, 0, {}};
  if (_mainLight) {
    config.mainLightColor = _mainLight->Color();
    config.mainLightIntensity = _mainLight->Intensity();
    config.mainLightRotation = _mainLight->Transform().Rotation();
  }
  return config;
}

void LevelWeatherManager::Apply(const LevelWeatherConfig& config) {
  _currentConfig = config;
  ApplyFog(config);
  ApplyLight(config);
}

void LevelWeatherManager::ApplyFog(const LevelWeatherConfig& config) const {
  engine::RenderSettings& air = engine::RenderSettings::Current();
  air.fogColor = config.fogColor;
  air.fogStartDistance = config.fogStartDistance;
  air.fogEndDistance = config.fogEndDistance;
  const auto brain = engine::SceneWorld::Current().FindFirst<engine::CameraBrain>();
  if (const auto camera = brain ? brain->Get<engine::Camera>() : nullptr) {
    // The background takes the fog's color, so that distant objects fade into it without a visible
    // edge.
    camera->SetBackgroundColor(config.fogColor);
    // The far plane moves with the fog: a fog end of 120 and a distance of 10 clip at 130.
    camera->SetFarClipPlane(config.fogEndDistance + _cameraClippingDistanceFromFog);
  }
}

void LevelWeatherManager::ApplyLight(const LevelWeatherConfig& config) const {
  if (!_mainLight) return;
  _mainLight->SetColor(config.mainLightColor);
  _mainLight->SetIntensity(config.mainLightIntensity);
  _mainLight->Transform().SetRotation(config.mainLightRotation);
}

// The target is taken by value, because the routine runs on for frames after the caller's config
// may be gone.
engine::Task<> LevelWeatherManager::Blend(LevelWeatherConfig target) {
  const LevelWeatherConfig initial = _currentConfig;
  // The wait stands in the loop's step, so the continue below passes through it as well. A paused
  // simulation thus holds the blend while frames go on.
  for (float elapsed = 0; elapsed < _blendingDuration; co_await engine::NextFrame()) {
    if (_simulationService->IsPaused()) continue;
    elapsed += engine::Time().delta;
    // With a duration of 2 and frames of 0.5 the parts are 0.25, 0.5, 0.75 and 1. The cap matters
    // when the last frame overshoots the duration.
    const float part = std::min(elapsed / _blendingDuration, 1.0f);
    Apply(LevelWeatherConfig::Lerp(initial, target, _blendingCurve.Evaluate(part)));
  }
  // Gives the exact target even when the curve doesn't end at 1, or when a duration of 0 skips the
  // loop.
  Apply(target);
}

void WeatherSpell::Describe(engine::TypeBuilder& type) {
  type.Class<WeatherSpell>().Base<engine::Component>().Field("_config", &WeatherSpell::_config).Option("Required");
}

void WeatherSpell::OnEnable() {
  const auto weather = engine::SceneWorld::Current().FindFirst<LevelWeatherManager>();
  // Without a last asset there would be nothing to return to in OnDisable, so the spell doesn't
  // start.
  if (!weather || !weather->LastAsset() || !_config) return;
  LevelWeatherConfig config = _config->Config();
  // The light keeps the direction of the level's weather. Only the fog and the light's color and
  // intensity come from the spell.
  config.mainLightRotation = weather->LastAsset()->Config().mainLightRotation;
  weather->SetConfig(config, false);
}

void WeatherSpell::OnDisable() {
  const auto weather = engine::SceneWorld::Current().FindFirst<LevelWeatherManager>();
  // The way back starts from the values on screen, so a spell that ends halfway through its blend
  // turns round without a jump.
  if (weather && weather->LastAsset()) weather->SetConfig(weather->LastAsset(), false);
}

void LevelWeatherTester::Describe(engine::TypeBuilder& type) {
  type.Class<LevelWeatherTester>()
      .Base<engine::Component>()
      .Option("ExposeClass")
      .Field("_applyImmediately", &LevelWeatherTester::_applyImmediately)
      .Option("ExposeField", "Weather")
      .Field("_configA", &LevelWeatherTester::_configA)
      .Field("_configB", &LevelWeatherTester::_configB)
      .Operation("ApplyConfigA", &LevelWeatherTester::ApplyConfigA)
      .Option("ExposeMethod", "Weather")
      .Operation("ApplyConfigB", &LevelWeatherTester::ApplyConfigB)
      .Option("ExposeMethod", "Weather");
}

void LevelWeatherTester::ApplyConfig(const engine::Ptr<LevelWeatherConfigSO>& config) const {
  if (const auto weather = engine::SceneWorld::Current().FindFirst<LevelWeatherManager>()) {
    // An empty config is passed on as well; SetConfig logs a warning and leaves the weather
    // unchanged.
    weather->SetConfig(config, _applyImmediately);
  } else {
    ZEL_LOG(WARNING, "LevelWeatherManager not found in the scene.");
  }
}

}  // namespace vantor
