#pragma once

#include "entities/model/EntityController.h"
#include "framework/events/EventSubscriptions.h"
#include "run/train/EntityEnergy.h"

namespace vantor {

// For screens that show the energy of the run, whichever run it is.
class EnergyRequirementHelper : public engine::Shared {
 public:
  using OnChange = EntityParametersContainer::OnChange;

  int GetEnergyAmount();  // in whole; 0 while there is no energy
  // One listener hears of each change. Energy that comes later is followed from its first whole amount on.
  void RegisterToEnergyAmountChanged(OnChange onEnergyAmountChanged);

 private:
  void OnEnergyUpdated(const EnergyUpdatedEvent&) { GetEnergyAmount(); }
  void OnAmountChanged(const EntityParameterDTO& change) { _onEnergyAmountChanged(change); }

  EntityEnergy::Cached _entityEnergy;
  VersionedEntityController _followed;
  OnChange _onEnergyAmountChanged;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
