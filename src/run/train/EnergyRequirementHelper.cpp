/*
 * Reads the energy amount in whole units and keeps a listener attached to the entity it comes
 * from. Reading also subscribes, once a handler is set.
 */
#include "run/train/EnergyRequirementHelper.h"

#include <cmath>

namespace vantor {

int EnergyRequirementHelper::GetEnergyAmount() {
  const engine::Ref<EntityEnergy>& energy = _entityEnergy.Get();
  if (!energy) return 0;
  EntityController& entity = energy->Controller();
  // Subscribes once for each newly met entity, not at each read.
  if (_onEnergyAmountChanged && _followed.Get() != &entity) {
    _followed = entity;
    entity.Model().Parameters().Subscribe(EntityParameters::AMOUNT, {this, &EnergyRequirementHelper::OnAmountChanged});
  }
  return static_cast<int>(std::floor(entity.GetParameterValue(EntityParameters::AMOUNT)));
}

void EnergyRequirementHelper::RegisterToEnergyAmountChanged(OnChange onEnergyAmountChanged) {
  // Replacing a handler doesn't subscribe a second time.
  const bool isFirst = !std::exchange(_onEnergyAmountChanged, std::move(onEnergyAmountChanged));
  if (isFirst) _subscriptions.Subscribe(this, &EnergyRequirementHelper::OnEnergyUpdated);
  // Called for its subscription; the amount is dropped.
  GetEnergyAmount();
}

}  // namespace vantor
