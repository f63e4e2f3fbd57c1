#pragma once

#include "entities/model/EntityComponent.h"

namespace engine {
class Animator;
}

namespace vantor {

struct ShootEvent;

// Shows each shot of the entity by the trigger "Attack" of its animator, with a random "AttackIndex".
class EntityAttackAnimation : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnShoot(const ShootEvent& event);

  engine::Ref<engine::Animator> _animator;
  int m_attackTypesCount = 1;
};

}  // namespace vantor
