#pragma once

#include <limits>

#include "assets/pools/PoolableAssetReference.h"
#include "engine/scene/AuthoredEvent.h"
#include "entities/model/EntityComponent.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

// Looks for targets, turns to the first one and fires bursts of shots at it. Its rates, ranges and magazine are
// parameters of the entity; the fields here are what they begin with.
class EntityWeapon : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  bool HasTarget() const noexcept { return !_targets.empty(); }
  // Where the target was when it was chosen, which is where the weapon aims; the origin without one.
  engine::Vector3 LastTargetPosition() const { return HasTarget() ? _targets[0].lastTargetPosition : engine::kZero; }

  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnUpdate() override;

 protected:
  struct StoredTarget {
    VersionedEntityController target;
    engine::Vector3 lastTargetPosition;
  };
  // From one of the muzzles, at the stored targets.
  virtual void Shoot(const engine::Transform& muzzle);
  void OnSuccessfulShootFinished();
  void TellShot();

  std::vector<StoredTarget> _targets;  // the best one first
  PoolableAssetReference _shootVFX;
  engine::Ref<engine::FeedbackPlayer> _burstShootFeedback;   // for a shot, however many projectiles it has
  engine::Ref<engine::FeedbackPlayer> _singleShootFeedback;  // for each of them

 private:
  static constexpr double kLongAgo = -std::numeric_limits<double>::infinity();

  void TryGettingTarget();
  float LimitedElevation(engine::Vector3 direction) const;
  engine::Vector3 LimitVerticalDirection(engine::Vector3 direction) const;
  void Aim();
  bool IsAimingAtTarget() const;
  void ReturnToRest();
  void Turn(engine::Transform& part, engine::Quaternion to) const;
  const engine::Transform& TakeNextSpawnPosition();
  engine::Task<> SpawnProjectile(engine::Vector3 position, engine::Vector3 direction, StoredTarget target);

  bool UsesAmmo() const;
  bool TryStartReloading();
  void Reload();
  void UpdateAmmoAfterShot();

  engine::Ref<engine::Transform> _weaponBody;
  std::vector<engine::Ref<engine::Transform>> _projectileSpawnPoints;
  PoolableAssetReference _projectileEntity;
  TargetBehaviourContainer targetBehaviours;
  float _burstFireRate = 0, _burstLength = 1, _fireRate = 1;
  int _projectilesPerShot = 1;
  float _range = 50, _minRange = 0;
  float _minVerticalAngle = -90;  // of aim and shots; 0 is level
  int _magazineSize = 0;          // 0 for a weapon that needs none
  float _reloadTime = 0;
  float _ammo = 0;
  float _spreadAngle = 0;  // from side to side
  float _rotationSpeed = 10, _angleToTarget = 5;
  float _targetDelay = 2;  // seconds until it looks for a better target
  float _projectileForwardOffset = 0;
  bool _dieAfterShoot = false;
  engine::AuthoredEvent<> OnShoot;

  EntityParameterValue *_stunned = nullptr, *_shots = nullptr, *_shotsPerBurst = nullptr, *_burstRate = nullptr,
                       *_rate = nullptr, *_maxRange = nullptr, *_innerRange = nullptr, *_projectiles = nullptr,
                       *_magazine = nullptr, *_rounds = nullptr, *_reloading = nullptr, *_reloadDuration = nullptr;
  double _lastBurstTime = kLongAgo, _lastShootTime = kLongAgo, _lastTargetAcquiredTime = kLongAgo;
  size_t _currentSpawnPointIndex = 0;
  engine::Quaternion _initialRotation, _initialLocalRotation;  // of the body
  bool _isReloading = false;
};

}  // namespace vantor
