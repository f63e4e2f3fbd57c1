/*
 * Places a virtual camera's object so that what it follows appears at a chosen spot of the
 * picture, and works out its shaking as a separate rotation. Cameras enter a list kept by the App
 * when enabled and leave it when disabled. Follow reads the object's rotation and changes only its
 * position, so the rotation has to be set before.
 */
#include "engine/cameras/VirtualCamera.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/cameras/TargetGroup.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace engine {

void VirtualCamera::Describe(TypeBuilder& type) {
  type.Class<VirtualCamera>()
      .Base<Component>()
      .Field("priority", &VirtualCamera::_priority)
      .Field("followTarget", &VirtualCamera::_followTarget)
      .Field("distance", &VirtualCamera::_distance)
      .Field("leastDistance", &VirtualCamera::_leastDistance)
      .Field("fitsGroup", &VirtualCamera::_fitsGroup)
      .Field("screenPosition", &VirtualCamera::_screenPosition)
      .Field("fieldOfView", &VirtualCamera::_fieldOfView)
      .Field("zoomScale", &VirtualCamera::_zoomScale)
      .Field("noiseAmplitude", &VirtualCamera::_noiseAmplitude)
      .Field("noiseFrequency", &VirtualCamera::_noiseFrequency)
      .Single();
}

std::vector<VirtualCamera*>& VirtualCamera::Enabled() {
  struct List {
    std::vector<VirtualCamera*> cameras;
  };
  return App::Current().Static<List>().cameras;
}

void VirtualCamera::OnEnable() { Enabled().push_back(this); }
void VirtualCamera::OnDisable() { std::erase(Enabled(), this); }

float VirtualCamera::SeenAngle() const noexcept { return std::clamp(_fieldOfView * _zoomScale, 1.0f, 179.0f); }

void VirtualCamera::Follow(const Camera& camera) {
  if (!_followTarget) return;
  const float half = SeenAngle() / 2 * kRadians;
  float distance = _distance;
  if (const Ref<TargetGroup> group = _followTarget->Get<TargetGroup>()) {
    // Moves the followed object itself, so it has to come before its position is read below.
    group->Gather();
    // What is wider than high needs to fit as well.
    const float narrow = std::atan(std::tan(half) * std::min(camera.Aspect(), 1.0f));
    // The view's edge touches a sphere where the sine of the half angle is radius / distance: a
    // radius of 2 at 30 degrees needs 4.
    if (_fitsGroup) distance = group->Radius() / std::sin(narrow);
  }
  distance = std::max(distance, _leastDistance);
  const float height = camera.IsOrthographic() ? camera.OrthographicSize() : distance * std::tan(half);
  // The target as seen from the camera: (0.5, 0.5) gives 0 for x and y, straight ahead; (1, 0)
  // gives the full half width and half height.
  const Vector3 seen{(_screenPosition.x * 2 - 1) * height * camera.Aspect(), (1 - _screenPosition.y * 2) * height,
                     distance};
  Transform().SetPosition(_followTarget->Position() - Transform().Rotation() * seen);
}

Quaternion VirtualCamera::Noise() const {
  if (_noiseAmplitude == 0) return {};
  const double turns = Time().time * _noiseFrequency;
  // Waves that never come together again look like none.
  const auto wave = [&](double speed) {
    // Half the sum of two sines stays within -1 and 1, so no axis turns further than the
    // amplitude.
    return static_cast<float>(std::sin(turns * speed) + std::sin(turns * speed * 1.618 + speed)) / 2 * _noiseAmplitude;
  };
  return Quaternion::FromEuler({wave(6.283), wave(5.171), wave(3.907)});
}

}  // namespace engine
