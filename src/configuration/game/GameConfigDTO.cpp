/*
 * Describes the root of the game's configuration, with one field for each section, and loads and
 * copies it. Instance fetches the asset that came with the game, and Copy makes a separate object
 * from it that GameConfigService can overwrite.
 */
#include "configuration/game/GameConfigDTO.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::TypeBuilder;

void GamedataConfigDTO::Describe(TypeBuilder& type) { type.Class<GamedataConfigDTO>(); }

void ResourceConfigDTO::Describe(TypeBuilder& type) {
  type.Class<ResourceConfigDTO>()
      .Field("id", &ResourceConfigDTO::id)
      .Option("Id")
      .Field("allowTracking", &ResourceConfigDTO::allowTracking)
      .Field("resourceType", &ResourceConfigDTO::resourceType)
      .Field("initialQuantity", &ResourceConfigDTO::initialQuantity);
}

void ShopConfigDTO::Describe(TypeBuilder& type) {
  type.Class<ShopConfigDTO>().Field("resources", &ShopConfigDTO::resources);
}

void GameConfigDTO::Describe(TypeBuilder& type) {
  // Assets carry this name as their "type", so it has to stay the same for existing ones to be
  // recognised.
  type.Class<GameConfigDTO>("Game.Data.GameConfigDTO")
      .Base<DataAsset>()
      .Field("gamedata", &GameConfigDTO::gamedata)
      .Field("shop", &GameConfigDTO::shop)
      .Field("combat", &GameConfigDTO::combat)
      .Field("level_design", &GameConfigDTO::level_design)
      .Field("economy", &GameConfigDTO::economy)
      .Field("equipment", &GameConfigDTO::equipment);
}

// Copies section by section into a new object, so that writing to the copy leaves the shipped
// asset alone. The gamedata section has no fields and needs no line; a new section with data does,
// or the copy would hold its defaults.
engine::Ptr<GameConfigDTO> GameConfigDTO::Copy() const {
  auto copy = engine::New<GameConfigDTO>();
  copy->shop = shop;
  copy->combat = combat;
  copy->level_design = level_design;
  copy->economy = economy;
  copy->equipment = equipment;
  return copy;
}

engine::Ptr<GameConfigDTO> GameConfigDTO::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<GameConfigDTO>("ZelkorServices/Data", "GameConfigDTO");
}

}  // namespace vantor
