#pragma once

#include "configuration/types/EntityParameter.h"
#include "engine/content/DataAsset.h"
#include "entities/model/EntityTag.h"

namespace vantor {

ENGINE_ENUM(EEntityGroup, NONE, DEFAULT, PLAYER, ENEMY, TILE, VEHICLE, SPAWNER, ENEMY_TARGET, UPGRADE, ABILITY, ENERGY,
            RESPAWN_DATA, CAMERA_TARGET, ENEMY_WEAPON, RESOURCE);

// What all entities of a template have in common.
class EntityConfigSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::string Id;  // by which the configuration and queries know them
  EEntityGroup Group = EEntityGroup::NONE;
  EntityTagList Tags;
  std::vector<EntityParameter> InheritedParameters;  // taken from the parent when an entity gets one
  std::vector<EntityParameter> SyncParameters;       // kept equal to the parent's as long as it has it
};

}  // namespace vantor
