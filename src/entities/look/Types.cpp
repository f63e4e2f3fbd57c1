#include "entities/look/Types.h"

#include "entities/look/EntityMaterialReplacer.h"

namespace vantor {

void RegisterEntitiesLookTypes() {
  engine::TypeRegistry::Current().Add<EntityMaterialReplacer, MaterialSubReplacer, EntityMaterialReplacerSettingsSO>();
}

}  // namespace vantor
