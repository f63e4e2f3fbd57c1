/*
 * Applies the player's upgrade level to an ability and runs its cycle of cooldown, payment and
 * cast. Init has to come first, since the configuration it stores is what the level, the cost and
 * the casts are read from; Reapply then refreshes them from that same configuration. The cooldown
 * lives in the entity's parameters, where CooldownLeft, CoolDown and TryCast share it.
 */
#include "run/train/EntityAbility.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "framework/events/EventDispatcherService.h"
#include "loadout/upgrades/UpgradeService.h"
#include "run/train/EntityEnergy.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

void EntityAbility::Describe(engine::TypeBuilder& type) { type.Class<EntityAbility>().Base<EntityComponent>(); }

const std::string& EntityAbility::Id() const noexcept { return _config->id; }

void EntityAbility::Init(const AbilityConfigDTO& config) {
  _config = &config;
  SetName(config.name);
  ApplyLevel();
  _eventDispatcherService->Raise(EntityAbilityCreated{*this});
}

void EntityAbility::Reapply() {
  ApplyLevel();
  _eventDispatcherService->Raise(EntityAbilityUpdated{*this});
}

void EntityAbility::ApplyLevel() {
  const int level = _upgradeService->GetEntityLevel(_config->id).current;
  _cost = AtLevel(_config->cost, level);
  _entityId = AtLevel(_config->entityId, level);
  Controller().SetParameter(EntityParameters::MAX_COOLDOWN, AtLevel(_config->cooldown, level));
  Controller().SetParameter(EntityParameters::COOLDOWN, 0);
}

float EntityAbility::CooldownLeft() const {
  return Controller().GetParameterValue(EntityParameters::COOLDOWN, EEntityParameterMode::Base);
}

bool EntityAbility::IsAvailable(const EntityEnergy& energy) const {
  // The exact amount counts, not the whole one: with a cost of 5, an amount of 4.9 isn't enough
  // and 5.0 is.
  return energy.HasEnoughEnergy(static_cast<float>(_cost)) && CooldownLeft() <= 0;
}

void EntityAbility::CoolDown() {
  const float left = CooldownLeft();
  if (left <= 0 || _simulationService->IsPaused()) return;
  // Stops at zero: with 0.01 left and a frame of 0.016 it stores 0, not -0.006.
  Controller().SetParameter(EntityParameters::COOLDOWN, std::max(left - engine::Time().delta, 0.0f));
}

bool EntityAbility::TryCast(EntityEnergy& energy) {
  if (!IsAvailable(energy)) return false;
  energy.SpendEnergy(static_cast<float>(_cost));
  // The price is paid and the cooldown begun before the spawn, so whoever asks during it finds the
  // ability already used.
  Controller().SetParameter(EntityParameters::COOLDOWN, Controller().GetParameterValue(EntityParameters::MAX_COOLDOWN));
  _gameplayService->SpawnEntity(SpawningData().Tag(_config->spawnerTag).EntityId(_entityId));
  return true;
}

void EntityAbility::OnReset(bool) {
  // Without a configuration it was never announced as created, so its end isn't announced either.
  if (_config != nullptr) _eventDispatcherService->Raise(EntityAbilityDestroyed{*this});
}

}  // namespace vantor
