#pragma once

#include "entities/model/EntityComponent.h"

namespace vantor {

// Lets a parameter of the entity follow its ATTACK, which is in percent.
class AEntityAttackInjector : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 protected:
  virtual EntityParameter GetAffectedParameter() const = 0;

 private:
  engine::Ptr<const EffectDefinition> _definition;
  engine::Ptr<Effect> _attackInjectorEffect;
};

// Every weapon has one.
class EntityAttackToDamageInjector : public AEntityAttackInjector {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  EntityParameter GetAffectedParameter() const override { return EntityParameters::DAMAGE; }
};

class EntityAttackToCustomInjector : public AEntityAttackInjector {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  EntityParameter GetAffectedParameter() const override { return _parameter; }
  EntityParameter _parameter;
};

}  // namespace vantor
