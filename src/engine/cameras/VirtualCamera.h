#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera;

// A way to look at things, which a CameraBrain shows through its real camera: that with the highest priority of those
// that are switched on, the last one to be so where there are several.
//
// Its object's rotation says where it looks; who sets that turns it around what it follows. SceneObject::Instantiate
// makes another one with the same settings.
class VirtualCamera : public Component {
 public:
  static void Describe(TypeBuilder& type);

  int Priority() const noexcept { return _priority; }
  void SetPriority(int priority) { _priority = priority; }

  // What it keeps in sight, such as a TargetGroup's object. Without it the camera stays where its object is.
  const Ref<engine::Transform>& FollowTarget() const noexcept { return _followTarget; }
  void SetFollowTarget(Ref<engine::Transform> target) { _followTarget = std::move(target); }
  // From the camera to what it follows, but never less than the least distance.
  float Distance() const noexcept { return _distance; }
  void SetDistance(float distance) { _distance = distance; }
  float LeastDistance() const noexcept { return _leastDistance; }
  void SetLeastDistance(float distance) { _leastDistance = distance; }
  // Goes as far away as a followed group needs to be seen whole, whatever the distance is.
  void SetFitsGroup(bool on) { _fitsGroup = on; }
  // Where on the screen the target is: (0, 0) is the upper left corner, (1, 1) the lower right one.
  Vector2 ScreenPosition() const noexcept { return _screenPosition; }
  void SetScreenPosition(Vector2 position) { _screenPosition = position; }

  // What the field of view is multiplied with: 0.5 brings everything closer, without going anywhere.
  float ZoomScale() const noexcept { return _zoomScale; }
  void SetZoomScale(float scale) { _zoomScale = scale; }

  // An unsteady hand: it turns by up to so many degrees, so many times a second.
  float NoiseAmplitude() const noexcept { return _noiseAmplitude; }
  void SetNoiseAmplitude(float degrees) { _noiseAmplitude = degrees; }
  void SetNoiseFrequency(float frequency) { _noiseFrequency = frequency; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class CameraBrain;
  // Those that are switched on, the last one last.
  static std::vector<VirtualCamera*>& Enabled();
  float SeenAngle() const noexcept;
  // Moves its object to where it sees its target as it should through the real camera.
  void Follow(const Camera& camera);
  Quaternion Noise() const;

  int _priority = 10;
  Ref<engine::Transform> _followTarget;
  float _distance = 10, _leastDistance = 0;
  bool _fitsGroup = false;
  Vector2 _screenPosition{0.5f, 0.5f};
  float _fieldOfView = 60, _zoomScale = 1;
  float _noiseAmplitude = 0, _noiseFrequency = 0;
};

}  // namespace engine
