/*
 * Tells the type system how the level design rows are laid out, and judges whether the lists can
 * be played at all. Stages refer to chapters and tile pools by id, through RowOf options that name
 * the list meant. Reading a stage also runs ReadBiome, which turns the biome's text into the enum
 * that Biome() returns.
 */
#include "configuration/game/Level_designConfigDTO.h"

#include <algorithm>

#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::TypeBuilder;

// Each Option follows the Field it qualifies, so a field added between the two would take the
// option over.
void StageConfigDTO::Describe(TypeBuilder& type) {
  type.Class<StageConfigDTO>()
      .Field("stageId", &StageConfigDTO::stageId)
      .Option("Id")
      .Field("chapterId", &StageConfigDTO::chapterId)
      .Option("RowOf", "level_design.chapters")
      .Field("name", &StageConfigDTO::name)
      .Field("asset", &StageConfigDTO::asset)
      .Field("enemyLevel", &StageConfigDTO::enemyLevel)
      .Field("stagePools", &StageConfigDTO::stagePools)
      .Option("RowOf", "level_design.tilePools")
      .Option("Address")
      .Field("totalLength", &StageConfigDTO::totalLength)
      .Field("description", &StageConfigDTO::description)
      .Field("biome", &StageConfigDTO::biome)
      .Field("weatherId", &StageConfigDTO::weatherId)
      .Option("Address")
      .Field("rewardId", &StageConfigDTO::rewardId)
      .Option("RowOf", "economy.rewards")
      .Field("baseTrainPartsReward", &StageConfigDTO::baseTrainPartsReward)
      .AfterRead(&StageConfigDTO::ReadBiome);
}

void ChapterConfigDTO::Describe(TypeBuilder& type) {
  type.Class<ChapterConfigDTO>()
      .Field("id", &ChapterConfigDTO::id)
      .Option("Id")
      .Field("name", &ChapterConfigDTO::name)
      .Field("subtitle", &ChapterConfigDTO::subtitle)
      .Field("previewId", &ChapterConfigDTO::previewId)
      .Option("Address")
      .Field("rewardId", &ChapterConfigDTO::rewardId)
      .Option("RowOf", "economy.rewards");
}

void TilePoolsConfigDTO::Describe(TypeBuilder& type) {
  type.Class<TilePoolsConfigDTO>()
      .Field("poolId", &TilePoolsConfigDTO::poolId)
      .Option("Id")
      .Field("tiles", &TilePoolsConfigDTO::tiles)
      .Option("Address");
}

void StageConfigDTO::ReadBiome() {
  // The text in `biome` stays as it was read; only `_biome` falls back, so an unknown name costs a
  // log entry and not the stage.
  const auto named = ParseRowEnum<EBiome>(biome);
  if (!named) engine::LogError("Failed to parse biome: " + biome);
  _biome = named.value_or(EBiome::DESERT);
}

void Level_designConfigDTO::Describe(TypeBuilder& type) {
  type.Class<Level_designConfigDTO>()
      .Field("stages", &Level_designConfigDTO::stages)
      .Field("chapters", &Level_designConfigDTO::chapters)
      .Field("tilePools", &Level_designConfigDTO::tilePools);
}

bool Level_designConfigDTO::CanBePlayed() const {
  // all_of is true for an empty list, hence the separate test for chapters. With chapters A and B
  // and stages only for A the answer is false; stages whose chapterId names no chapter don't
  // matter.
  return !chapters.empty() && std::ranges::all_of(chapters, [this](const ChapterConfigDTO& chapter) {
    return std::ranges::find(stages, chapter.id, &StageConfigDTO::chapterId) != stages.end();
  });
}

}  // namespace vantor
