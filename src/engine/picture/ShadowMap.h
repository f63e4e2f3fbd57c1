#pragma once

#include "engine/picture/Texture.h"

namespace engine {

class Camera;
class Light;

// How far the nearest surfaces are, seen from the light.
class ShadowMap : public Texture {
 public:
  explicit ShadowMap(int size) : Texture(size, size) {}
  ~ShadowMap() override;

  uint32_t Use(Graphics& graphics) override;
  uint32_t Target(Graphics& graphics);

  // Places it around what the camera sees within the light's shadow distance, and tells the shaders.
  void Place(const Camera& camera, const Light& light);
  const Matrix4& ViewProjection() const noexcept { return _viewProjection; }

 private:
  uint32_t _frame = 0;
  Matrix4 _viewProjection;
};

}  // namespace engine
