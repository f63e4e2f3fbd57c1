#pragma once

#include "entities/model/EntityComponent.h"

namespace engine {
class NavigationAgent;
}

namespace vantor {

class Effect;

// One who walks and can be thrown through the air, stunned until he lands.
class EntityThrowable : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  // A force in metres a second, as much of it as his resistance lets through. Nothing while his agent is off.
  void Throw(float pushingForce, engine::Vector3 force);

  void OnInitialize() override;
  void OnUpdate() override;
  void OnDisable() override { EndStun(); }

 private:
  void EndStun();

  float _gravityScale = 3;
  float _maxVerticalVelocity = 0;
  engine::Ref<engine::NavigationAgent> _agent;
  float _verticalVelocity = 0;  // stays at a landing, so that the next throw is a weaker one
  float _verticalOffset = 0;
  engine::Ptr<Effect> _stunEffect;
};

}  // namespace vantor
