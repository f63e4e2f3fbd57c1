#pragma once

#include "entities/model/ParameterChangeInfo.h"

namespace vantor {

// Percentages are of the source value; those that set ignore the frequency.
ENGINE_ENUM(EValueCalculationType, SetEmpty, SetConstant, AddConstant, RemoveConstant, SetValuePercentage,
            AddValuePercentage, RemoveValuePercentage);
ENGINE_ENUM(EValueUpdateFrequency, EachFrame, PerSecond, EachInterval);
// The one that the effect sits on, or the one that gave it.
ENGINE_ENUM(EAffectedEntity, EffectTarget, TraitCaster);

// How an effect changes a parameter:
//
//   ParameterModifierDefinition::Modify(EntityParameters::STUNNED).Add(1)
//
// The mode Base changes the base value for good, Modified the modified value while the effect lasts. Of a caster only
// base values can be changed.
struct ParameterModifierDefinition {
  static void Describe(engine::TypeBuilder& type);
  static ParameterModifierDefinition Modify(const EntityParameter& target);

  EntityParameter target;
  EEntityParameterMode targetMode = EEntityParameterMode::Base;
  EAffectedEntity targetEntity = EAffectedEntity::EffectTarget;
  EValueCalculationType calculationType = EValueCalculationType::SetEmpty;
  EntityParameter source;
  EEntityParameterMode sourceMode = EEntityParameterMode::Base;
  EAffectedEntity sourceEntity = EAffectedEntity::EffectTarget;
  float constant = 0;
  bool useCasterAttack = false;  // scales by the caster's ATTACK, in percent
  EValueUpdateFrequency frequency = EValueUpdateFrequency::EachFrame;
  float time = 0;  // seconds of an interval

  ParameterModifierDefinition Add(float value) const {
    return CalculationType(EValueCalculationType::AddConstant).Constant(value);
  }
  ParameterModifierDefinition Set(float value) const {
    return CalculationType(EValueCalculationType::SetConstant).Constant(value);
  }
  ParameterModifierDefinition Target(const EntityParameter& parameter) const {
    return With(&ParameterModifierDefinition::target, parameter);
  }
  ParameterModifierDefinition TargetMode(EEntityParameterMode mode) const;
  ParameterModifierDefinition TargetEntity(EAffectedEntity entity) const;
  ParameterModifierDefinition CalculationType(EValueCalculationType type) const {
    return With(&ParameterModifierDefinition::calculationType, type);
  }
  ParameterModifierDefinition Source(const EntityParameter& parameter) const {
    return With(&ParameterModifierDefinition::source, parameter);
  }
  ParameterModifierDefinition SourceMode(EEntityParameterMode mode) const {
    return With(&ParameterModifierDefinition::sourceMode, mode);
  }
  ParameterModifierDefinition SourceEntity(EAffectedEntity entity) const {
    return With(&ParameterModifierDefinition::sourceEntity, entity);
  }
  ParameterModifierDefinition Constant(float value) const {
    return With(&ParameterModifierDefinition::constant, value);
  }
  ParameterModifierDefinition Frequency(EValueUpdateFrequency value) const {
    return With(&ParameterModifierDefinition::frequency, value);
  }
  ParameterModifierDefinition Time(float seconds) const { return With(&ParameterModifierDefinition::time, seconds); }
  ParameterModifierDefinition UseSourceAttack(bool on = true) const {
    return With(&ParameterModifierDefinition::useCasterAttack, on);
  }

  bool IsInterval() const noexcept { return frequency == EValueUpdateFrequency::EachInterval; }
  std::string ToString() const;  // such as "m(MAX_SPEED) += 5 per second"

 private:
  ParameterModifierDefinition Checked() const;
  template <class T>
  ParameterModifierDefinition With(T ParameterModifierDefinition::* field, T value) const {
    ParameterModifierDefinition copy = *this;
    copy.*field = std::move(value);
    return copy;
  }
};

}  // namespace vantor
