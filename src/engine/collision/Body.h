#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Collider;

// Moves its object, and gives the colliders of its tree a way from step to step, on which they miss nothing that they
// pass. That way counts whoever moves the object: the body by its velocity, or code by the transform.
class Body final : public Component {
 public:
  static void Describe(TypeBuilder& type);

  // Moved by code alone; nothing stops it.
  void SetKinematic(bool on) { _kinematic = on; }

  // Metres a second. A body that runs into something solid stops there and loses its velocity; it stays until it gets
  // another one.
  Vector3 Velocity() const noexcept { return _velocity; }
  void SetVelocity(Vector3 velocity);
  // Degrees a second around the axes of the world.
  void SetAngularVelocity(Vector3 velocity);
  // How much of the world's gravity pulls it.
  void SetGravity(float part) { _gravity = part; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class Collider;
  friend class CollisionWorld;
  void Advance(float seconds, Vector3 gravity, const Matrix4& toParent);
  void Stop();

  bool _kinematic = false;
  Vector3 _velocity, _angularVelocity;
  float _gravity = 0;

  std::vector<Collider*> _colliders;  // that move with it
  int _place = -1;                    // in the world's list
  bool _rests = false;                // on something solid
  // Within a step:
  Vector3 _way;     // that the velocity made
  float _stop = 0;  // the time when it ran into something solid
  Vector3 _back;    // from its end to there
};

}  // namespace engine
