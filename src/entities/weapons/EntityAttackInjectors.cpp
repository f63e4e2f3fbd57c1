/*
 * Puts an effect on the entity when it is initialized, which ties one parameter to the attack, and
 * ends that effect on reset. Subclasses only name the parameter.
 */
#include "entities/weapons/EntityAttackInjectors.h"

#include "engine/types/Describe.h"

namespace vantor {

void AEntityAttackInjector::Describe(engine::TypeBuilder& type) {
  type.Class<AEntityAttackInjector>().Base<EntityComponent>();
}
void EntityAttackToDamageInjector::Describe(engine::TypeBuilder& type) {
  type.Class<EntityAttackToDamageInjector>().Base<AEntityAttackInjector>();
}
void EntityAttackToCustomInjector::Describe(engine::TypeBuilder& type) {
  type.Class<EntityAttackToCustomInjector>().Base<AEntityAttackInjector>().Field(
      "_parameter", &EntityAttackToCustomInjector::_parameter);
}

void AEntityAttackInjector::OnInitialize() {
  const EntityParameter parameter = GetAffectedParameter();
  // A custom injector whose parameter was not set adds no effect.
  if (!parameter.IsValid()) return;
  // Built once and used again after each reset, so the parameter of the first initialization
  // stays.
  if (!_definition) {
    // The parameter is its own source: the modifier starts from 100 percent of it and not from
    // another value.
    _definition = engine::New<EffectDefinition>(
        EffectDefinition::Create(EffectId::CreateCustom(), "Attack to " + parameter.Name())
            .Modifier(ParameterModifierDefinition::Modify(parameter)
                          .CalculationType(EValueCalculationType::SetValuePercentage)
                          .Source(parameter)
                          .Constant(100)
                          .UseSourceAttack())
            .SuppressFeedback());
  }
  _attackInjectorEffect = Model().Effects().AddEffect(_definition, Controller(), 0);
}

void AEntityAttackInjector::OnReset(bool) {
  // Empty if no effect was added, and emptied here, so a second reset does nothing.
  if (const auto effect = std::exchange(_attackInjectorEffect, nullptr)) effect->MarkAsDestroyed();
}

}  // namespace vantor
