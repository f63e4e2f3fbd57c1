/*
 * Listens to the targeting events of its entity and, for each local impact, plays the next beam
 * towards the target and spawns the impact effect there.
 */
#include "entities/look/StrikeBeams.h"

#include "engine/particles/Beam.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"
#include "entities/model/TargetingEvent.h"

namespace vantor {

void StrikeBeams::Describe(engine::TypeBuilder& type) {
  type.Class<StrikeBeams>()
      .Base<EntityComponent>()
      .Field("_beams", &StrikeBeams::_beams)
      .Option("Required")
      .Field("_impactVFX", &StrikeBeams::_impactVFX);
}

void StrikeBeams::OnInitialize() { Controller().AddListener(this, &StrikeBeams::OnStrike); }

void StrikeBeams::OnReset(bool) { Controller().RemoveListener(this, &StrikeBeams::OnStrike); }

void StrikeBeams::OnStrike(const TargetingEvent& event) {
  if (event.Type != ETargetingEventType::Local_Impact || _beams.empty()) return;
  const engine::Vector3 end = event.target.TargetPosition();
  // The beams take turns: with two of them, strikes 0, 1 and 2 use beams 0, 1 and 0. The check for
  // an empty list above also keeps this from dividing by zero.
  if (const engine::Ref<engine::Beam>& beam = _beams[_next++ % _beams.size()]) {
    beam->SetEnd(end);
    beam->Play();
  }
  _impactVFX.Spawn(end, {});
}

}  // namespace vantor
