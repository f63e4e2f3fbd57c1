/*
 * Keeps the energy of a run in entity parameters, lets it grow with time and takes from it what is
 * spent. After the start each change goes through AddEnergyDelta, which clamps and stores it, and
 * raises an event only when the whole amount differs. OnInitialize has to run first, because it
 * fetches the parameters that the other methods use through plain pointers.
 */
#include "run/train/EntityEnergy.h"

#include <cmath>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "loadout/conditions/GameplayInitialConditionsService.h"
#include "world/gameplay/IRunAnalytics.h"

namespace vantor {

using P = EntityParameters;

void EntityEnergy::Describe(engine::TypeBuilder& type) { type.Class<EntityEnergy>().Base<EntityComponent>(); }

void EntityEnergy::OnInitialize() {
  const CommonConfigDTO& common = _gameConfigService->GameConfig().combat.common;
  _analytics = IRunAnalytics::Find();
  _amount = Controller().GetParameter(P::AMOUNT);
  _maxAmount = Controller().GetParameter(P::MAX_AMOUNT);
  _amountPerSecond = Controller().GetParameter(P::AMOUNT_PER_SECOND);
  // Not clamped here, as the maximum is set only below. The first AddEnergyDelta clamps it and
  // announces it if the whole amount is new.
  _amount->SetBaseValue(
      static_cast<float>(_gameplayInitialConditionsService->GetQuantity(GameplayInitialCondition::InitialEnergy)));
  _amountPerSecond->SetBaseValue(common.energyAmountPerSecond);
  _maxAmount->SetBaseValue(static_cast<float>(common.energyMaxAmount));
}

void EntityEnergy::OnUpdate() { AddEnergyDelta(engine::Time().delta * _amountPerSecond->ModifiedValue()); }

void EntityEnergy::SpendEnergy(float amount) {
  // A negative amount counts as zero, so spending can't add energy.
  amount = std::max(amount, 0.0f);
  AddEnergyDelta(-amount);
  // Each spending is rounded down on its own: two of 2.5 count as 4, not 5.
  _missionTrackerSpend.AddProgress(static_cast<int>(std::floor(amount)));
}

float EntityEnergy::ClampAmount(float amount) const {
  // Zero is applied last, so the result isn't negative even if the modified maximum is.
  return std::max(std::min(amount, _maxAmount->ModifiedValue()), 0.0f);
}

void EntityEnergy::AddEnergyDelta(float delta) {
  const float before = Amount(), max = _maxAmount->ModifiedValue();
  const float amount = ClampAmount(before + delta);
  _amount->SetBaseValue(amount, ParameterChangeInfo::Service());
  const int whole = static_cast<int>(std::floor(amount));
  // From 3.9 to 4.1 this announces 4; from 4.1 to 4.6 it announces nothing. The new value is
  // stored before the event goes out, so a listener that changes the energy is compared with it.
  if (std::exchange(_lastAmount, whole) != whole) _eventDispatcherService->Raise(EnergyUpdatedEvent{whole});
  if (_analytics) _analytics->UpdateMana(whole);
  // The last crumb to the maximum is too small to be stored, and would arrive each time.
  const bool wasFull = std::exchange(_isFull, amount >= max);
  // Told once for each arrival; energy that was at its maximum from the start hasn't arrived
  // there.
  if (_isFull && !wasFull && before < max) _eventDispatcherService->Raise<AnalyticsManaCapReachedEvent>();
}

const engine::Ref<EntityEnergy>& EntityEnergy::Cached::Get() const {
  // Finding nothing isn't remembered, so each call searches again until there is energy.
  if (_energy) return _energy;
  const EntityControllers controllers = _entityService->GetControllers(EEntityGroup::ENERGY);
  if (const auto first = controllers.begin(); first != controllers.end()) {
    _energy = (*first).GetEntityComponent<EntityEnergy>();
  }
  return _energy;
}

}  // namespace vantor
