/*
 * Keeps CURRENT_HEALTH between zero and the maximum and ends the entity once it has run out. A
 * change first passes Validate, which scales, refuses or clamps it; OnHealthChanged then turns the
 * result into mission progress or an attack event. Death isn't part of the change itself: OnUpdate
 * looks at the base value and calls Die. OnInitialize has to run first, since it fetches the
 * parameter pointers that the other methods use without a check.
 */
#include "entities/damage/EntityHealth.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/SpawnOfEntity.h"
#include "entities/model/TargetingEvent.h"

namespace vantor {

void EntityHealth::Describe(engine::TypeBuilder& type) {
  type.Class<EntityHealth>()
      .Base<EntityComponent>()
      .Field("_health", &EntityHealth::_health)
      .Field("_deathVFX", &EntityHealth::_deathVFX)
      .Field("_drainRate", &EntityHealth::_drainRate)
      .Field("_drainDelay", &EntityHealth::_drainDelay)
      .Field("_spawnAtTargetTransform", &EntityHealth::_spawnAtTargetTransform);
}

void EntityHealth::OnInitialize() {
  EntityController& entity = Controller();
  _drainTimer = 0;
  _indestructible = entity.GetParameter(EntityParameters::INDESTRUCTIBLE);
  _currentHealth = entity.GetParameter(EntityParameters::CURRENT_HEALTH);
  _maxHealth = entity.GetParameter(EntityParameters::MAX_HEALTH);
  _damageMultiplier = entity.InitializeParameter(EntityParameters::DAMAGE_MULTIPLIER, 1);
  // A maximum that is already set wins over _health.
  if (_maxHealth->ModifiedValue() == 0) _maxHealth->SetBaseValue(static_cast<float>(_health));
  _indestructible->SetBaseValue(0);
  _currentHealth->SetBaseValue(_maxHealth->ModifiedValue());

  // Subscribed only after the starting values are in, so filling up at birth passes neither
  // Validate nor OnHealthChanged.
  EntityParametersContainer& parameters = Model().Parameters();
  parameters.Subscribe(EntityParameters::MAX_HEALTH, {this, &EntityHealth::OnMaxHealthChanged});
  parameters.Subscribe(EntityParameters::CURRENT_HEALTH, {this, &EntityHealth::OnHealthChanged});
  parameters.AddValidator(EntityParameters::CURRENT_HEALTH, {this, &EntityHealth::Validate});
}

void EntityHealth::OnReset(bool) {
  _currentHealth->SetBaseValue(_maxHealth->ModifiedValue());
  _indestructible->SetBaseValue(0);
  EntityParametersContainer& parameters = Model().Parameters();
  parameters.Unsubscribe(EntityParameters::MAX_HEALTH, {this, &EntityHealth::OnMaxHealthChanged});
  parameters.Unsubscribe(EntityParameters::CURRENT_HEALTH, {this, &EntityHealth::OnHealthChanged});
  parameters.RemoveValidator(EntityParameters::CURRENT_HEALTH, {this, &EntityHealth::Validate});
}

// --- changes ---

void EntityHealth::Validate(EEntityParameterMode, const ParameterChangeInfo& info, float previous, float& value) {
  // Only the plain Editor type gets past armour and indestructibility; Editor together with Melee
  // is treated as a hit.
  if (value < previous && info.attackType != EAttackType::Editor) {
    if (_indestructible->IsModifiedValuePositive()) {
      value = previous;
      return;
    }
    // From 100 to 60 with a multiplier of 0.5 loses 40 * 0.5 and ends at 80. A new maximum isn't
    // damage, so it skips this.
    if (!_isScaling) value = previous - (previous - value) * _damageMultiplier->ModifiedValue();
  }
  // It dies in its next update, and what mends it comes before that.
  if (value > previous && previous <= 0 && info.attackType == EAttackType::Effect && !_isScaling &&
      !_indestructible->IsModifiedValuePositive()) {
    // Otherwise an effect that adds health again and again would lift it above zero before
    // OnUpdate sees it.
    value = previous;
  }
  // Comes last, so scaled damage is limited too. The inner max keeps the upper bound from falling
  // below the lower one, which std::clamp doesn't allow.
  value = std::clamp(value, 0.f, std::max(_maxHealth->ModifiedValue(), 0.f));
}

void EntityHealth::OnHealthChanged(const EntityParameterDTO& change) {
  if (change.baseValue >= change.previousBaseValue) {
    // To be born and to end isn't to be healed.
    const long amount = std::lrint(change.baseValue - change.previousBaseValue);
    // Rounded, with halves going to the even number by default: from 10.4 to 12.9 counts as 2.
    if (amount > 0 && Controller().Enabled()) _cures.AddProgress(static_cast<int>(amount), Controller().Id());
    return;
  }
  if (change.sourceInfo.attackType == EAttackType::Unknown) return;
  _eventDispatcher->Raise(TargetingEvent{ETargetingEventType::Global_Attacked, Controller(),
                                         change.sourceInfo.attackType, change.sourceInfo.elementaryType});
}

// The same part of it as before.
void EntityHealth::OnMaxHealthChanged(const EntityParameterDTO& change) {
  const float before = change.previousModifiedValue, now = change.modifiedValue;
  const bool wasScaling = std::exchange(_isScaling, true);
  // With 20 of 50, a new maximum of 75 gives 75 / 50 * 20 = 30. From or to a maximum of zero there
  // is no part to keep, so health becomes the new maximum.
  _currentHealth->SetBaseValue(before > 0 && now > 0 ? now / before * _currentHealth->BaseValue() : now,
                               change.sourceInfo);
  _isScaling = wasScaling;
}

// --- the end ---

void EntityHealth::OnUpdate() {
  if (_currentHealth->BaseValue() <= 0 && !_indestructible->IsModifiedValuePositive()) return Die();
  if (_drainRate <= 0) return;
  const float delta = engine::Time().delta;
  if (_drainTimer < _drainDelay) {
    _drainTimer += delta;
  } else {
    // A maximum of 200 and a rate of 0.1 take 20 a second.
    _currentHealth->SetBaseValue(_currentHealth->BaseValue() - _maxHealth->ModifiedValue() * _drainRate * delta,
                                 ParameterChangeInfo::Service());
  }
}

void EntityHealth::Die() {
  // Read before the reset, so the effect appears where the entity died, whatever the reset does to
  // its transform.
  const engine::Vector3 position = _spawnAtTargetTransform ? Position() : Transform().Position();
  const engine::Quaternion rotation = Transform().Rotation();
  _eventDispatcher->Raise(TargetingEvent{ETargetingEventType::Global_Killed, Controller()});
  EventDispatcher()->Raise<DoResetEntityEvent>();
  SpawnOfEntity(Controller(), _deathVFX, position, rotation);
  _defeats.AddProgress(1, Controller().Id());
}

}  // namespace vantor
