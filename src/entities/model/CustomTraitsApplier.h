#pragma once

#include "entities/model/EntityComponent.h"

namespace vantor {

// Gives the entity the traits that are authored here.
class CustomTraitsApplier : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;

 private:
  std::vector<engine::Ptr<ATraitDefinition>> _traitDefinitions;
};

}  // namespace vantor
