/*
 * Makes the particle components and the particle feedback known to the type registry in one call.
 */
#include "engine/particles/Beam.h"
#include "engine/particles/ParticleFeedback.h"
#include "engine/particles/Trail.h"
#include "engine/types/Type.h"

namespace engine {

void RegisterParticlesTypes() { TypeRegistry::Current().Add<ParticleSystem, Trail, Beam, ParticleFeedback>(); }

}  // namespace engine
