/*
 * Makes a depth texture for the view from a light, and works out that view. Place fits a sphere
 * around what the camera sees, turns its middle into the light's space, builds the projection
 * around it and hands the result to ShaderGlobals. The texture and its frame are made when first
 * asked for, and Target gets the texture through Use.
 */
#include "engine/picture/ShadowMap.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Light.h"
#include "engine/picture/ShaderValues.h"
#include "engine/scene/Transform.h"

namespace engine {

namespace {

// Things behind the camera, towards the light, that still throw a shadow into the picture.
constexpr float kBehind = 60;

struct Sphere {
  float distance;  // of its middle, in front of the camera
  float radius;
};

// The smallest one around what the camera sees up to a distance. It doesn't change when the camera turns, which keeps
// shadows still.
Sphere Around(const Camera& camera, float far) {
  const float near = camera.NearClipPlane(), aspect = camera.Aspect();
  if (camera.IsOrthographic()) {
    // half reaches from the middle to a corner: size 3 and aspect 4/3 give 5. With near 0 and far
    // 24, depth is 12 and the radius 13.
    const float half = camera.OrthographicSize() * std::sqrt(1 + aspect * aspect), depth = (far - near) / 2;
    return {near + depth, std::sqrt(half * half + depth * depth)};
  }
  const float spread = std::tan(camera.FieldOfView() * kRadians / 2) * std::sqrt(1 + aspect * aspect);
  const float squared = spread * spread;
  // From here the near and far corners are equally far: near 1, far 9 and squared 0.25 give 6.25
  // and a radius of about 5.27. In wide views that point would lie beyond far, so it stops there.
  const float middle = std::min(far, (far + near) / 2 * (1 + squared));
  const float ahead = far - middle;
  return {middle, std::sqrt(ahead * ahead + far * far * squared)};
}

}  // namespace

ShadowMap::~ShadowMap() {
  Graphics* graphics = _graphics.Get();
  if (graphics == nullptr || _frame == 0) return;
  graphics->ForgetFrame(_frame);
  glDeleteFramebuffers(1, &_frame);
}

uint32_t ShadowMap::Use(Graphics& graphics) {
  if (_name != 0) return _name;
  _graphics = &graphics;
  glGenTextures(1, &_name);
  graphics.BindTexture(Graphics::kScratchUnit, _name);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, Width(), Height());
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // Lets a sampler2DShadow compare depths; without it, OpenGL ES 3.0 doesn't allow linear
  // filtering of this texture.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  return _name;
}

uint32_t ShadowMap::Target(Graphics& graphics) {
  if (_frame != 0) return _frame;
  const uint32_t before = graphics.TargetFrame();
  glGenFramebuffers(1, &_frame);
  glBindFramebuffer(GL_FRAMEBUFFER, _frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, Use(graphics), 0);
  // The new frame was bound directly, not through Graphics, so the one that Graphics reports must
  // come back.
  glBindFramebuffer(GL_FRAMEBUFFER, before);
  return _frame;
}

void ShadowMap::Place(const Camera& camera, const Light& light) {
  const float far = std::min(light.ShadowDistance(), camera.FarClipPlane());
  const auto [distance, radius] = Around(camera, std::max(far, camera.NearClipPlane() + 0.01f));
  const Transform& eye = camera.Transform();
  const Quaternion turn = light.Transform().Rotation().Inverse();
  // It moves by whole pixels, so that the edges of shadows don't crawl.
  const float pixel = 2 * radius / static_cast<float>(Width());
  Vector3 middle = turn * (eye.Position() + eye.Forward() * distance);
  // Width 1024 and radius 51.2 make pixel 0.1, so 7.36 becomes 7.3. z only shifts depth and needs
  // no rounding.
  middle.x = std::floor(middle.x / pixel) * pixel;
  middle.y = std::floor(middle.y / pixel) * pixel;
  _viewProjection = Matrix4::Orthographic(-radius, radius, -radius, radius, -radius - kBehind, radius) *
                    Matrix4::FromPose(-middle, turn, kOne);

  ShaderGlobals& globals = ShaderGlobals::Current();
  // The left matrix brings -1 to 1 into 0 to 1, for texture coordinates and depth alike.
  globals.SetMatrix("_ShadowMatrix", Matrix4::FromPose({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * _viewProjection);
  globals.SetVector("_ShadowShape", {light.ShadowStrength(), 1 / static_cast<float>(Width()), far, pixel * 1.5f});
}

}  // namespace engine
