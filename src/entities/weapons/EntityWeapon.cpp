/*
 * Runs a weapon frame by frame: it picks targets, turns body and muzzles to the first one, fires
 * bursts of pooled projectiles when the cooldowns allow, and reloads. OnInitialize must come
 * first, since it fetches the parameter pointers that the updates read. Between frames the state
 * is the count of shots in the running burst, the reload flag and the moments of the last shots.
 * Spawning is a coroutine that may end after the weapon's life.
 */
#include "entities/weapons/EntityWeapon.h"

#include <algorithm>
#include <cmath>

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityView.h"
#include "entities/simulation/SimulationService.h"

namespace vantor {

using engine::Quaternion;

using engine::Vector3;

void EntityWeapon::Describe(engine::TypeBuilder& type) {
  type.Class<EntityWeapon>()
      .Base<EntityComponent>()
      .Field("_weaponBody", &EntityWeapon::_weaponBody)
      .Option("Required")
      .Field("_projectileSpawnPoints", &EntityWeapon::_projectileSpawnPoints)
      .Field("_projectileEntity", &EntityWeapon::_projectileEntity)
      .Field("_shootVFX", &EntityWeapon::_shootVFX)
      .Field("targetBehaviours", &EntityWeapon::targetBehaviours)
      .Field("_burstFireRate", &EntityWeapon::_burstFireRate)
      .Field("_burstLength", &EntityWeapon::_burstLength)
      .Field("_fireRate", &EntityWeapon::_fireRate)
      .Field("_projectilesPerShot", &EntityWeapon::_projectilesPerShot)
      .Field("_range", &EntityWeapon::_range)
      .Field("_minRange", &EntityWeapon::_minRange)
      .Field("_minVerticalAngle", &EntityWeapon::_minVerticalAngle)
      .Field("_magazineSize", &EntityWeapon::_magazineSize)
      .Field("_reloadTime", &EntityWeapon::_reloadTime)
      .Field("_ammo", &EntityWeapon::_ammo)
      .Field("_spreadAngle", &EntityWeapon::_spreadAngle)
      .Field("_rotationSpeed", &EntityWeapon::_rotationSpeed)
      .Field("_angleToTarget", &EntityWeapon::_angleToTarget)
      .Field("_targetDelay", &EntityWeapon::_targetDelay)
      .Field("_projectileForwardOffset", &EntityWeapon::_projectileForwardOffset)
      .Field("_dieAfterShoot", &EntityWeapon::_dieAfterShoot)
      .Field("OnShoot", &EntityWeapon::OnShoot)
      .Field("_burstShootFeedback", &EntityWeapon::_burstShootFeedback)
      .Field("_singleShootFeedback", &EntityWeapon::_singleShootFeedback);
}

namespace {

// Values of AMMO that stand for something else.
constexpr float kInfinite = -1, kDisabled = -2;

constexpr int kMostProjectiles = 100;  // of a shot: a wrong number of the settings would never end

// Looks at the base value, so a modifier on AMMO can neither make nor hide a marker.
bool Is(const EntityParameterValue& ammo, float marker) { return FastApproximately(ammo.BaseValue(), marker); }

// Seconds by which a wait may end early: the moments of frames are rounded, and none should be lost by that.
constexpr float kRounding = 1e-4f;

// A rate counts per second; 0 or less means no wait, and the check also keeps the division from
// meeting a zero. A last moment of minus infinity never holds a shot back.
bool IsCoolingDown(const EntityParameterValue& rate, double last) {
  return rate.IsModifiedValuePositive() && SimulationService::Now() - last < 1 / rate.ModifiedValue() - kRounding;
}

// From when the next wait counts: what a frame came too late for this shot isn't lost, or a gun that should fire a
// little faster wouldn't.
double WhenDue(const EntityParameterValue& rate, double last) {
  const double now = SimulationService::Now();
  // At rate 3 with frames of 0.02 seconds, a shot due at 0.333 leaves at 0.34 but counts from
  // 0.333. The next ones leave at 0.68 and 1.00, where counting from the frame would give 1.02.
  const double due = rate.IsModifiedValuePositive() ? last + 1 / rate.ModifiedValue() : now;
  // A weapon that is late by a frame or more, as after a time without targets, counts from now;
  // otherwise it would fire extra shots to catch up.
  return now - due < engine::Time().delta ? due : now;
}

}  // namespace

void EntityWeapon::OnInitialize() {
  const auto initialize = [this](const EntityParameter& parameter, float value) {
    return Controller().InitializeParameter(parameter, value);
  };
  _stunned = Controller().GetParameter(EntityParameters::STUNNED);
  _shots = initialize(EntityParameters::SHOOT_INDEX, 0);
  _shotsPerBurst = initialize(EntityParameters::BURST_LENGTH, _burstLength);
  _burstRate = initialize(EntityParameters::BURST_FIRE_RATE, _burstFireRate);
  _rate = initialize(EntityParameters::FIRE_RATE, _fireRate);
  _maxRange = initialize(EntityParameters::RANGE, _range);
  _innerRange = initialize(EntityParameters::MIN_RANGE, _minRange);
  _projectiles = initialize(EntityParameters::PROJECTILES_PER_SHOT, static_cast<float>(_projectilesPerShot));
  _magazine = initialize(EntityParameters::MAGAZINE_SIZE, static_cast<float>(_magazineSize));
  _rounds = initialize(EntityParameters::AMMO, _ammo);
  _reloading = initialize(EntityParameters::RELOAD_TIME, 0);
  _reloadDuration = initialize(EntityParameters::MAX_RELOAD_TIME, _reloadTime);
  if (_shotsPerBurst->BaseValue() == 0) _shotsPerBurst->SetBaseValue(1);
  // A life begins with a full magazine. What was authored as _ammo lasts only if it is one of the
  // markers.
  if (!Is(*_rounds, kInfinite) && !Is(*_rounds, kDisabled)) _rounds->SetBaseValue(_magazine->ModifiedValue());
  _isReloading = false;
  _lastBurstTime = _lastShootTime = _lastTargetAcquiredTime = kLongAgo;  // the last life may have ended in a shot
  _initialRotation = _weaponBody->Rotation();
  _initialLocalRotation = _weaponBody->LocalRotation();
}

// Puts the body back at once, or the next OnInitialize would take the last aim for the rest
// position.
void EntityWeapon::OnReset(bool) {
  _targets.clear();
  if (_weaponBody) _weaponBody->SetLocalRotation(_initialLocalRotation);
}

// The order decides what a state blocks: a stunned weapon does nothing at all, a disabled one only
// turns to rest, and a reloading one neither looks for targets nor turns.
void EntityWeapon::OnUpdate() {
  if (_stunned->IsModifiedValuePositive()) return;
  if (Is(*_rounds, kDisabled)) return ReturnToRest();
  if (_isReloading) return Reload();
  if (_shots->BaseValue() == 0) {  // a burst is fired at the targets that it began with
    TryGettingTarget();
    if (!HasTarget()) {
      // An idle weapon reloads too, if what is left wouldn't do for the next shot.
      TryStartReloading();
      return ReturnToRest();
    }
    Aim();
    if (!IsAimingAtTarget() || IsCoolingDown(*_rate, _lastBurstTime)) return;
  }
  if (IsCoolingDown(*_burstRate, _lastShootTime) || TryStartReloading()) return;
  Shoot(TakeNextSpawnPosition());
  UpdateAmmoAfterShot();
}

// --- aim ---

void EntityWeapon::TryGettingTarget() {
  const double now = SimulationService::Now();
  if (HasTarget() && now - _lastTargetAcquiredTime < _targetDelay) return;
  _targets.clear();
  const Vector3 position = Position();
  for (EntityController* target : targetBehaviours.TryGettingTarget(*this)) {
    _lastTargetAcquiredTime = now;
    if (target->Model().Bounds().IsInRange(position, _innerRange->ModifiedValue(), _maxRange->ModifiedValue())) {
      _targets.push_back({*target, target->TargetPosition()});
    }
  }
}

// In degrees, with a lower limit only: for (20, -20, 0) the angle is -45, which a minimum of -10
// raises to -10.
float EntityWeapon::LimitedElevation(Vector3 direction) const {
  return std::max(std::atan2(direction.y, XZ(direction).Length()) * engine::kDegrees, _minVerticalAngle);
}

Vector3 EntityWeapon::LimitVerticalDirection(Vector3 direction) const {
  const float elevation = LimitedElevation(direction) * engine::kRadians;
  return FromXZ(XZ(direction).Normalized() * std::cos(elevation), std::sin(elevation));
}

void EntityWeapon::Turn(engine::Transform& part, Quaternion to) const {
  part.SetRotation(RotateTowards(part.Rotation(), to, _rotationSpeed * engine::Time().delta));
}

// The body turns sideways, the muzzles on it up and down.
void EntityWeapon::Aim() {
  const Vector3 target = LastTargetPosition(), way = WithY(target - Position(), 0);
  // A target straight above or below gives no heading, so the body stays as it is.
  if (way.Normalized() != engine::kZero) Turn(*_weaponBody, Quaternion::Look(way));
  for (const engine::Ref<engine::Transform>& muzzle : _projectileSpawnPoints) {
    if (!muzzle) continue;
    const float elevation = LimitedElevation(target - muzzle->Position());
    // A positive x angle looks down, hence the minus. The heading is the muzzle's present one,
    // which comes from the turn of the body.
    Turn(*muzzle, Quaternion::FromEuler({-elevation, muzzle->EulerAngles().y, 0}));
  }
}

bool EntityWeapon::IsAimingAtTarget() const {
  const Vector3 way = WithY(LastTargetPosition() - _weaponBody->Position(), 0);
  // What is fired steeply needs less care for the side.
  return way == engine::kZero ||
         AngleBetween(LimitVerticalDirection(_weaponBody->Forward()), LimitVerticalDirection(way)) < _angleToTarget;
}

void EntityWeapon::ReturnToRest() { Turn(*_weaponBody, _initialRotation); }

// --- shots ---

const engine::Transform& EntityWeapon::TakeNextSpawnPosition() {
  if (_projectileSpawnPoints.empty()) return Transform();
  // Muzzles take turns: three of them give 0, 1, 2, 0. The index goes on from life to life.
  const size_t index = _currentSpawnPointIndex++ % _projectileSpawnPoints.size();
  const engine::Ref<engine::Transform>& muzzle = _projectileSpawnPoints[index];
  return muzzle ? *muzzle : Transform();
}

void EntityWeapon::Shoot(const engine::Transform& muzzle) {
  const Vector3 forward = muzzle.Forward(), position = muzzle.Position() + forward * _projectileForwardOffset;
  _shootVFX.Spawn(position, Quaternion::Look(forward));
  if (_burstShootFeedback) _burstShootFeedback->Play(Transform().Position());
  const StoredTarget target = _targets.empty() ? StoredTarget() : _targets[0];
  int count = 0;
  // A fraction rounds up: 2.5 gives three projectiles, as 2 is still below it.
  for (; count < kMostProjectiles && _projectiles->ModifiedValue() > static_cast<float>(count); ++count) {
    const float angle = engine::SharedRandom().Range(-_spreadAngle / 2, _spreadAngle / 2);
    SpawnProjectile(position, Quaternion::FromAxis(engine::kUp, angle) * forward, target).Forget();
  }
  if (count > 0) OnSuccessfulShootFinished();
}

// The pool may take its time: the weapon can have ended its life meanwhile.
engine::Task<> EntityWeapon::SpawnProjectile(Vector3 position, Vector3 direction, StoredTarget target) {
  // The arguments are copies, so a late shot keeps the place and target it was fired with, however
  // weapon and target move during the wait.
  const engine::Ptr<EntityController> weapon(&Controller());
  const engine::Ref<engine::SceneObject> object =
      co_await _projectileEntity.TryGet(position, Quaternion::Look(LimitVerticalDirection(direction)));
  if (!object) co_return;
  const auto view = object->Get<EntityView>();
  if (view && view->Controller().Enabled()) {
    view->Controller().Raise(DoSetTargetEntityEvent{target.target, target.lastTargetPosition});
    view->SetParent(weapon.Get());
  }
  // The shot flies on without its weapon, but feedback and events need the weapon to be alive.
  if (!IsAlive()) co_return;
  if (_singleShootFeedback) _singleShootFeedback->Play(Transform().Position());
  TellShot();
}

// Called for each projectile that arrives, so a shot of two raises both events twice.
void EntityWeapon::TellShot() {
  EventDispatcher()->Raise<ShootEvent>();
  OnShoot.Raise();
}

void EntityWeapon::OnSuccessfulShootFinished() {
  if (!_dieAfterShoot) return;
  const auto info = ParameterChangeInfo().AttackType(EAttackType::SelfDamage).SourceInstanceId(InstanceId());
  Controller().SetParameter(EntityParameters::CURRENT_HEALTH, 0, info);
}

// --- the magazine ---

bool EntityWeapon::UsesAmmo() const {
  return !Is(*_rounds, kInfinite) && !Is(*_rounds, kDisabled) && _magazine->ModifiedValue() > 0;
}

void EntityWeapon::UpdateAmmoAfterShot() {
  // A magazine of 1 still fires two projectiles; 1 - 2 is then held at 0, or the result of -1
  // would mean infinite ammo.
  if (UsesAmmo()) _rounds->SetBaseValue(std::max(_rounds->BaseValue() - _projectiles->ModifiedValue(), 0.f));
  _lastShootTime = SimulationService::Now();
  // Asked before the count goes up: the fire rate runs from the first shot of a burst, the burst
  // rate from the latest one.
  if (_shots->BaseValue() == 0) _lastBurstTime = WhenDue(*_rate, _lastBurstTime);
  const float shots = _shots->BaseValue() + 1;
  _shots->SetBaseValue(shots < _shotsPerBurst->ModifiedValue() ? shots : 0);
}

// When what is left isn't enough for a shot. A full magazine always is.
bool EntityWeapon::TryStartReloading() {
  // Two projectiles with a magazine of 5 need 2 rounds, so a single one left starts a reload; with
  // a magazine of 1 they need just 1.
  const float needed = std::min(_projectiles->ModifiedValue(), _magazine->ModifiedValue());
  if (!UsesAmmo() || _rounds->BaseValue() >= needed) return false;
  _reloading->SetBaseValue(0);
  return _isReloading = true;
}

void EntityWeapon::Reload() {
  const float duration = _reloadDuration->ModifiedValue(), elapsed = _reloading->BaseValue() + engine::Time().delta;
  _reloading->SetBaseValue(std::min(elapsed, duration));
  if (elapsed < duration - kRounding) return;
  _isReloading = false;
  // With both cooldowns cleared the weapon can fire in the next frame, and a burst cut short by
  // the empty magazine starts anew.
  _lastBurstTime = _lastShootTime = kLongAgo;
  _shots->SetBaseValue(0);
  // Asked again, as the ammo may have become infinite during the reload, and filling would
  // overwrite the marker.
  if (UsesAmmo()) _rounds->SetBaseValue(_magazine->ModifiedValue());
}

}  // namespace vantor
