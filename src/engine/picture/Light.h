#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

// A colour as light is calculated with, so many times as strong.
Vector4 Linear(Color color, float times);

// The sun: shines everywhere along its object's forward direction. Where there are several, the first that was enabled
// counts.
class Light : public Component {
 public:
  static void Describe(TypeBuilder& type);

  engine::Color Color() const noexcept { return _color; }
  void SetColor(engine::Color color) { _color = color; }
  float Intensity() const noexcept { return _intensity; }
  void SetIntensity(float intensity) { _intensity = intensity; }
  // How dark shadows are: 0 is none at all, 1 leaves only the light of the surroundings.
  float ShadowStrength() const noexcept { return _shadowStrength; }
  // How far from the camera they are seen.
  float ShadowDistance() const noexcept { return _shadowDistance; }
  void SetShadowDistance(float distance) { _shadowDistance = distance; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Color _color = kWhite;
  float _intensity = 1;
  float _shadowStrength = 0.8f;
  float _shadowDistance = 60;
};

}  // namespace engine
