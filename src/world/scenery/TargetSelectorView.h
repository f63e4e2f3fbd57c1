#pragma once

#include "entities/model/EntityService.h"

namespace vantor {

class EntityView;

// A tap on the ground tells all weapons to prefer the enemy that is nearest to it.
class TargetSelectorView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

  void OnTap(engine::Vector3 point) const;

 private:
  EntityController* GetClosestEnemyToTap(engine::Vector3 point) const;
  CachedService<EntityService> _entityService;
};

}  // namespace vantor
