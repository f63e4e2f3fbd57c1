#pragma once

#include "entities/model/EntityComponent.h"

namespace vantor {

class RailwayDependentFollower;

// What others aim at when they mean one wagon: it knows where on the track the wagon is.
class EntityWagonTargetView : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnUpdate() override;

 private:
  engine::Ref<RailwayDependentFollower> _railwayFollower;
};

}  // namespace vantor
