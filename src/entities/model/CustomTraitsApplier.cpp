/*
 * When the entity is initialized, creates each authored trait in its model under an id made from
 * the definition.
 */
#include "entities/model/CustomTraitsApplier.h"

#include "engine/types/Describe.h"

namespace vantor {

void CustomTraitsApplier::Describe(engine::TypeBuilder& type) {
  type.Class<CustomTraitsApplier>().Base<EntityComponent>().Field("_traitDefinitions",
                                                                  &CustomTraitsApplier::_traitDefinitions);
}

void CustomTraitsApplier::OnInitialize() {
  for (const auto& definition : _traitDefinitions) {
    if (!definition) continue;
    // One that is written in place has no name of its own.
    const std::string name = definition->Id().empty() ? std::to_string(definition->InstanceId()) : definition->Name();
    const std::string id = "CustomTrait_" + name;
    // A trait that already has this id is kept, so a definition that is listed twice or
    // initialized again adds nothing. Empty entries were skipped above.
    if (!Model().Traits().TryGet(id)) Model().Traits().CreateTrait(*definition, id);
  }
}

}  // namespace vantor
