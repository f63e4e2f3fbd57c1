/*
 * Registers the service and the pausable components of the simulation with the current type
 * registry.
 */
#include "entities/simulation/SimulationPausable.h"

namespace vantor {

void RegisterEntitiesSimulationTypes() {
  engine::TypeRegistry::Current()
      .Add<SimulationService, SimulationPausableAnimator, SimulationPausableParticleSystem,
           SimulationPausableAudioSource>();
}

}  // namespace vantor
