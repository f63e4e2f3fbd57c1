/*
 * Describes a view of the scene and converts points between world, viewport and screen. Viewport
 * coordinates go from 0 to 1 across the picture, screen coordinates count pixels, and in both z is
 * the distance along the view. HalfSizeAt holds the difference between perspective and
 * orthographic views, and the conversions build on it. A camera is known to Rendering only while
 * it is enabled.
 */
#include "engine/picture/Camera.h"

#include "engine/picture/Rendering.h"
#include "engine/picture/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"

namespace engine {

// The target texture isn't among the fields, so it has to be set in code.
void Camera::Describe(TypeBuilder& type) {
  type.Class<Camera>()
      .Base<Component>()
      .Field("kind", &Camera::_kind)
      .Field("stack", &Camera::_stack)
      .Field("order", &Camera::_order)
      .Field("cullingMask", &Camera::_cullingMask)
      .Field("clearFlags", &Camera::_clearFlags)
      .Field("backgroundColor", &Camera::_backgroundColor)
      .Field("shadows", &Camera::_shadows)
      .Field("fieldOfView", &Camera::_fieldOfView)
      .Field("orthographic", &Camera::_orthographic)
      .Field("orthographicSize", &Camera::_orthographicSize)
      .Field("nearClipPlane", &Camera::_near)
      .Field("farClipPlane", &Camera::_far)
      .Single();
}

// Takes the first tagged camera in Rendering's order, so disabled ones don't count. Empty when
// there is none.
Ref<Camera> Camera::Main() {
  for (Camera* camera : Rendering::Current().Cameras()) {
    if (camera->Owner().HasTag(kMainTag)) return Ref<Camera>(camera);
  }
  return {};
}

void Camera::OnEnable() { Rendering::Current().Add(*this); }
void Camera::OnDisable() { Rendering::Current().Remove(*this); }

// An empty pointer sends the camera back to the screen, and its pixel size follows at once.
void Camera::SetTargetTexture(Ptr<RenderTexture> texture) { _targetTexture = std::move(texture); }

int Camera::PixelWidth() const { return _targetTexture ? _targetTexture->Width() : Device::Current().screen.width; }
int Camera::PixelHeight() const { return _targetTexture ? _targetTexture->Height() : Device::Current().screen.height; }

// The inverse of the camera's pose, with a scale of one whatever the object's own scale is. For an
// unturned camera at z = -10 the world's origin comes out at z = 10.
Matrix4 Camera::WorldToCamera() const {
  const engine::Transform& transform = Transform();
  const Quaternion turn = transform.Rotation().Inverse();
  return Matrix4::FromPose(turn * -transform.Position(), turn, kOne);
}

// Half the visible width and height at a distance. The field of view is the whole vertical angle
// in degrees: 60 at distance 10 gives 10 * tan(30°), about 5.77. Orthographic views ignore the
// distance, which is why Projection can pass 0.
Vector2 Camera::HalfSizeAt(float distance) const {
  const float height = _orthographic ? _orthographicSize : distance * std::tan(_fieldOfView * kRadians / 2);
  return {height * Aspect(), height};
}

Matrix4 Camera::Projection() const {
  if (!_orthographic) return Matrix4::Perspective(_fieldOfView, Aspect(), _near, _far);
  const Vector2 half = HalfSizeAt(0);
  return Matrix4::Orthographic(-half.x, half.x, -half.y, half.y, _near, _far);
}

Vector3 Camera::WorldToViewportPoint(Vector3 world) const {
  const Vector3 seen = WorldToCamera().Point(world);
  // Behind a perspective camera the half size is negative, which swaps the sides. Callers must
  // look at the sign of z before they trust x and y.
  const Vector2 half = HalfSizeAt(seen.z);
  // A point beside the camera lies nowhere on the screen.
  const auto at = [](float offset, float size) { return size != 0 ? offset / size / 2 + 0.5f : 0.5f; };
  return {at(seen.x, half.x), at(seen.y, half.y), seen.z};
}

// Undoes WorldToViewportPoint: x = 1 becomes the right edge, half.x from the middle. With a
// perspective view and z = 0 every point falls on the camera itself.
Vector3 Camera::ViewportToWorldPoint(Vector3 viewport) const {
  const Vector2 half = HalfSizeAt(viewport.z);
  const Vector3 seen{(viewport.x * 2 - 1) * half.x, (viewport.y * 2 - 1) * half.y, viewport.z};
  const engine::Transform& transform = Transform();
  return transform.Position() + transform.Rotation() * seen;
}

// Two points at different depths give the direction for both kinds of view: perspective rays
// spread, orthographic ones stay parallel. The ray begins on the near plane, not at the camera.
Ray Camera::ViewportPointToRay(Vector3 viewport) const {
  const Vector3 begin = ViewportToWorldPoint({viewport.x, viewport.y, _near});
  const Vector3 end = ViewportToWorldPoint({viewport.x, viewport.y, _near + 1});
  return {begin, (end - begin).Normalized()};
}

Vector3 Camera::ToScreen(Vector3 viewport) const {
  return {viewport.x * static_cast<float>(PixelWidth()), viewport.y * static_cast<float>(PixelHeight()), viewport.z};
}
Vector3 Camera::ToViewport(Vector3 screen) const {
  return {screen.x / static_cast<float>(PixelWidth()), screen.y / static_cast<float>(PixelHeight()), screen.z};
}

}  // namespace engine
