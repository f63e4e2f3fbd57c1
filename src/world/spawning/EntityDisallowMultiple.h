#pragma once

#include "entities/model/EntityComponent.h"
#include "entities/model/EntityService.h"

namespace vantor {

// The newest entity of its kind ends the others.
class EntityDisallowMultiple : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;

 private:
  CachedService<EntityService> _entityService;
};

}  // namespace vantor
