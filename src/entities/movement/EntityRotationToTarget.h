#pragma once

#include "entities/movement/NavMeshAgentWrapper.h"

namespace vantor {

class IAttacker;

// Turns an entity that has arrived to whom it attacks.
class EntityRotationToTarget : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnUpdate() override;

 private:
  bool HasArrived() const;

  engine::Ref<engine::NavigationAgent> _agent;
  engine::Ref<IAttacker> _attacker;
};

}  // namespace vantor
