/*
 * Offers a developer command that scales the current health of every controller in the ENEMY
 * group. Describe publishes it under "Burrs" with 0.1 as its ready argument, and Weaken does the
 * work through the EntityService.
 */
#include "devtools/commands/FightCommands.h"

#include "configuration/types/EntityParameters.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"

namespace vantor {

void FightCommands::Describe(engine::TypeBuilder& type) {
  type.Class<FightCommands>()
      .Base<Component>()
      .Option("ExposeClass")
      .Operation("Weaken", &FightCommands::Weaken, {"share"})
      .Option("ExposeMethod", "Burrs")
      .Option("Args", std::vector<std::string>{"0.1"});
}

// The share is a factor, not an amount to take off: 0.1 is meant to leave 20 of 200 health.
void FightCommands::Weaken(float share) {
  for (EntityController& burr : GetService<EntityService>()->GetControllers(EEntityGroup::ENEMY)) {
    burr.MultiplyParameter(EntityParameters::CURRENT_HEALTH, share,
                           ParameterChangeInfo().AttackType(EAttackType::Editor));
  }
}

}  // namespace vantor
