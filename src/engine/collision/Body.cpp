/*
 * Turns a body's velocities into movement of its transform, and has the colliders of its tree look
 * for their body again whenever it is enabled or disabled. Within a step Advance moves the object,
 * and Stop takes back what lies beyond a hit and leaves the body at rest.
 */
#include "engine/collision/Body.h"

#include "engine/collision/CollisionWorld.h"
#include "engine/types/Describe.h"

namespace engine {

void Body::Describe(TypeBuilder& type) {
  type.Class<Body>()
      .Base<Component>()
      .Field("kinematic", &Body::_kinematic)
      .Field("velocity", &Body::_velocity)
      .Field("angularVelocity", &Body::_angularVelocity)
      .Field("gravity", &Body::_gravity)
      .Single();
}

void Body::OnEnable() {
  _rests = false;
  // Comes before the search below, since FindBody passes over bodies without a place in the
  // world's list.
  CollisionWorld::Current().Add(*this);
  Owner().ForEachInTree([](SceneObject& object) {
    for (Component* component : object.Components()) {
      if (auto* collider = dynamic_cast<Collider*>(component)) collider->OnParentChanged();
    }
  });
}

void Body::OnDisable() {
  // Comes first, because the loop ends only when FindBody passes this body over and so takes the
  // collider off its list.
  CollisionWorld::Current().Remove(*this);
  while (!_colliders.empty()) _colliders.back()->FindBody();
}

void Body::SetVelocity(Vector3 velocity) {
  _velocity = velocity;
  if (velocity != kZero) _rests = false;
}

void Body::SetAngularVelocity(Vector3 velocity) {
  _angularVelocity = velocity;
  if (velocity != kZero) _rests = false;
}

void Body::Advance(float seconds, Vector3 gravity, const Matrix4& toParent) {
  _velocity += gravity * (_gravity * seconds);
  engine::Transform& transform = Transform();
  if (_velocity != kZero) {
    _way = _velocity * seconds;
    // _way stays in world coordinates; only what is added to the local position is turned into the
    // parent's.
    const Vector3 way = transform.Parent() != nullptr ? toParent.Direction(_way) : _way;
    transform.SetLocalPosition(transform.LocalPosition() + way);
  }
  if (_angularVelocity != kZero) {
    // The vector is both axis and speed: a length of 90 for half a second turns by 45 degrees.
    const Quaternion turn = Quaternion::FromAxis(_angularVelocity, _angularVelocity.Length() * seconds);
    transform.SetRotation((turn * transform.Rotation()).Normalized());
  }
}

void Body::Stop() {
  if (_back != kZero) Transform().SetPosition(Transform().Position() + _back);
  _velocity = _angularVelocity = {};
  _rests = true;
}

}  // namespace engine
