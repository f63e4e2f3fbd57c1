#pragma once

#include "engine/content/DataAsset.h"
#include "engine/motion/AnimationCurve.h"
#include "framework/managers/Managers.h"

namespace engine {
class Light;
}

namespace vantor {

class SimulationService;
class StagesService;

struct LevelWeatherConfig {
  static void Describe(engine::TypeBuilder& type);
  static LevelWeatherConfig Lerp(const LevelWeatherConfig& current, const LevelWeatherConfig& target, float t);

  engine::Color fogColor;
  float fogStartDistance = 0, fogEndDistance = 0;  // from the camera
  engine::Color mainLightColor;
  float mainLightIntensity = 0;
  engine::Quaternion mainLightRotation;
};

class LevelWeatherConfigSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const LevelWeatherConfig& Config() const noexcept { return _config; }

 private:
  LevelWeatherConfig _config;
};

// Shows a weather in its scene: the fog, which also ends the camera's sight, and the object tagged MainLight as the
// sun. A change comes at once or slowly, from what is seen at that moment.
class LevelWeatherManager : public AManager {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnStart() override { Apply(_currentConfig); }

  // That of the actual stage.
  engine::Task<> SetStageConfigAsync(bool immediate);
  // By the address of its asset; an empty one changes nothing.
  engine::Task<> SetConfigAsync(std::string configId, bool immediate);
  void SetConfig(const engine::Ptr<LevelWeatherConfigSO>& asset, bool immediate);
  void SetConfig(const LevelWeatherConfig& config, bool immediate);
  // The last one that was set by its address, the stage's as a rule.
  const engine::Ptr<LevelWeatherConfigSO>& LastAsset() const noexcept { return _configSO; }

 private:
  LevelWeatherConfig Shown() const;
  void Apply(const LevelWeatherConfig& config);
  void ApplyFog(const LevelWeatherConfig& config) const;
  void ApplyLight(const LevelWeatherConfig& config) const;
  engine::Task<> Blend(LevelWeatherConfig target);

  engine::Ptr<LevelWeatherConfigSO> _configSO;
  float _blendingDuration = 1;
  engine::AnimationCurve _blendingCurve = engine::AnimationCurve::EaseInOut();
  float _cameraClippingDistanceFromFog = 1;  // by which the camera sees farther

  engine::Ref<engine::Light> _mainLight;
  LevelWeatherConfig _currentConfig;
  engine::Task<> _blending;
  CachedService<SimulationService> _simulationService;
  CachedService<StagesService> _stagesService;
};

// Another light and air for as long as it is switched on. The sun stays where it is.
class WeatherSpell : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ptr<LevelWeatherConfigSO> _config;
};

// A developer tool that switches between two weathers, to compare them.
class LevelWeatherTester : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void ApplyConfigA() { ApplyConfig(_configA); }
  void ApplyConfigB() { ApplyConfig(_configB); }

 private:
  void ApplyConfig(const engine::Ptr<LevelWeatherConfigSO>& config) const;

  bool _applyImmediately = false;
  engine::Ptr<LevelWeatherConfigSO> _configA, _configB;
};

}  // namespace vantor
