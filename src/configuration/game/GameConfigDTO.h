#pragma once

#include "configuration/game/CombatConfigDTO.h"
#include "configuration/game/EconomyConfigDTO.h"
#include "configuration/game/EquipmentConfigDTO.h"
#include "configuration/game/Level_designConfigDTO.h"
#include "engine/content/DataAsset.h"

namespace vantor {

struct GamedataConfigDTO {
  static void Describe(engine::TypeBuilder& type);
};

struct ResourceConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  bool allowTracking = false;
  std::string resourceType;
  int initialQuantity = 0;
};

struct ShopConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  const ResourceConfigDTO* GetResourceById(std::string_view id) const { return GetById(resources, id); }

  std::vector<ResourceConfigDTO> resources;
};

// What the game is made of, and all its numbers. Field by field the settings document of the server takes the place of
// what came with the game, before anyone reads it through GameConfigService.
class GameConfigDTO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // "ZelkorServices/Data/GameConfigDTO"; none, after a word to the log, when there is no such asset.
  static engine::Ptr<GameConfigDTO> Instance();
  engine::Ptr<GameConfigDTO> Copy() const;

  GamedataConfigDTO gamedata;
  ShopConfigDTO shop;
  CombatConfigDTO combat;
  Level_designConfigDTO level_design;
  EconomyConfigDTO economy;
  EquipmentConfigDTO equipment;
};

}  // namespace vantor
