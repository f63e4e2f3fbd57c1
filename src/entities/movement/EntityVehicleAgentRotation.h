#pragma once

#include "entities/movement/NavMeshAgentWrapper.h"

namespace vantor {

// Lets an agent steer like a vehicle, which turns only as fast as it drives.
class EntityVehicleAgentRotation : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::NavigationAgent> _agent;
  engine::Vector3 _previousDirection;
};

}  // namespace vantor
