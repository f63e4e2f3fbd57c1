/*
 * Describes the id and the level, so that both can be read from data.
 */
#include "configuration/types/LoadoutUpgradeLevel.h"

#include "engine/types/Describe.h"

namespace vantor {

void LoadoutUpgradeLevel::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutUpgradeLevel>().Field("Id", &LoadoutUpgradeLevel::Id).Field("Level", &LoadoutUpgradeLevel::Level);
}

}  // namespace vantor
