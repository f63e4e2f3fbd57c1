/*
 * Plays a particle system on request and logs a warning when there is none. OnWake settles which
 * one it is, and ActivateParticles, described as an operation so that it can be called by name,
 * starts it.
 */
#include "meta/road/ParticleActivator.h"

#include "core/log/ZelLog.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

void ParticleActivator::Describe(engine::TypeBuilder& type) {
  type.Class<ParticleActivator>("Game.Meta.TrainRoad.UI.ParticleActivator")
      .Base<Component>()
      .Field("targetParticleSystem", &ParticleActivator::targetParticleSystem)
      .Operation("ActivateParticles", &ParticleActivator::ActivateParticles);
}

void ParticleActivator::OnWake() {
  // Looks on its own object only if data has set no target, so a chosen one is never replaced.
  if (!targetParticleSystem) targetParticleSystem = Get<engine::ParticleSystem>();
}

void ParticleActivator::ActivateParticles() {
  if (targetParticleSystem) return targetParticleSystem->Play();
  ZEL_LOG(WARNING, "ParticleSystem not assigned or found on " + Owner().Name());
}

}  // namespace vantor
