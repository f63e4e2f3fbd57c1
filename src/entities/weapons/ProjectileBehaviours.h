#pragma once

#include "engine/content/DataAsset.h"
#include "engine/content/LayerMask.h"
#include "engine/motion/AnimationCurve.h"

namespace vantor {

class EntityProjectile;

// How a shot flies: this one goes straight on. Many share one.
class ProjectileBehaviourSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void UpdateBehaviour(EntityProjectile& projectile);
};

// Turns to its target. Where that has gone, it flies to the last place.
class HomingProjectileBehaviour : public ProjectileBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  void UpdateBehaviour(EntityProjectile& projectile) override;

 private:
  float _rotationSpeed = 10;  // degrees a second
};

// A beam, which is there at once. What it meets is hit after a delay that depends on the distance.
class RaycastProjectileBehaviour : public ProjectileBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  void UpdateBehaviour(EntityProjectile& projectile) override;

 private:
  float _maxDistance = 100;
  engine::LayerMask _layerMask{};
  engine::AnimationCurve _animationCurve;  // seconds, over parts of the distance
  bool _scaleBasedOnDistance = false;      // the object is as long as the beam
};

}  // namespace vantor
