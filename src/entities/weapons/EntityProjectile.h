#pragma once

#include "engine/collision/Collider.h"
#include "entities/damage/ImpactBehaviours.h"
#include "entities/model/EntityComponent.h"

namespace engine {
class Body;
}

namespace vantor {

class ProjectileBehaviourSO;
struct DoSetTargetEntityEvent;

// A shot. It flies until it collides with something, where its impact behaviours run, or until it was too far.
class EntityProjectile : public EntityComponent, public engine::IContactHandler {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Body& Rigidbody() const { return *_rigidbody; }
  float Speed() const noexcept { return _speed; }
  EntityController* TargetObject() const { return _targetObject.Get(); }  // none when that life is over
  engine::Vector3 TargetPosition() const noexcept { return _targetPosition; }
  void SetTargetPosition(engine::Vector3 position) noexcept { _targetPosition = position; }

  // Ends the flight with an impact on this object.
  void Impact(engine::SceneObject& target, engine::Vector3 impactPosition);
  void DelayImpact(engine::SceneObject& target, engine::Vector3 impactPosition, float delay);
  // Ends it without one.
  void DelayedReset(float delay);
  void ResetProjectile();

  void OnWake() override;
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;
  void OnCollisionEnter(engine::Collider& other) override;
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  using Target = engine::Ref<engine::SceneObject>;
  engine::Task<> ImpactDeferred(Target target, engine::Vector3 impactPosition);
  engine::Task<> DelayedImpactCoroutine(Target target, engine::Vector3 impactPosition, float delay);
  engine::Task<> DelayedResetCoroutine(float delay);
  void Hit(const Target& target, ImpactBehaviours& behaviours);
  void OnSetTarget(const DoSetTargetEntityEvent& event);
  void Stop();

  engine::Ptr<ProjectileBehaviourSO> projectileBehaviourSo;
  ImpactBehaviours _impactBehaviours;
  ImpactBehaviours _triggerBehaviours;  // for each thing on the way that it can pass through
  bool _autoImpact = false;             // at once, and on itself
  engine::Ptr<ElementaryDamageType> _elementaryType;
  engine::Ref<engine::Body> _rigidbody;
  float _speed = 0;
  float _maxDistance = 0;  // 0 for none
  float _defaultPushingForce = 0;
  float _deathDelay = 0;  // from the impact to the end
  PoolableAssetReference _impactVFX;
  bool _alignVFXWithProjectile = false;

  engine::Vector3 _initialPosition, _targetPosition;
  VersionedEntityController _targetObject;
  bool _impacted = false;
  int _updates = 0;
};

}  // namespace vantor
