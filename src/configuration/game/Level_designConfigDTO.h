#pragma once

#include "configuration/game/ConfigRows.h"
#include "configuration/types/EBiome.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// The stages of a chapter follow each other in the order of the list.
struct StageConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  EBiome Biome() const { return _biome; }  // DESERT when `biome` names none

  std::string stageId;
  std::string chapterId;
  std::string name;
  std::string asset;
  int enemyLevel = 0;
  std::vector<std::string> stagePools;  // each gives one tile: one of that pool, or the tile itself
  int totalLength = 0;
  std::string description;
  std::string biome;
  std::string weatherId;
  std::string rewardId;
  int baseTrainPartsReward = 0;

 private:
  void ReadBiome();
  EBiome _biome = EBiome::DESERT;
};

struct ChapterConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string name;
  std::string subtitle;
  std::string previewId;
  std::string rewardId;
};

struct TilePoolsConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string poolId;
  std::vector<std::string> tiles;
};

// Look-ups answer none when there is no such row.
struct Level_designConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  const ChapterConfigDTO* GetChapterById(std::string_view id) const { return GetById(chapters, id); }
  const TilePoolsConfigDTO* GetTilePoolById(std::string_view id) const {
    return GetById(tilePools, id, &TilePoolsConfigDTO::poolId);
  }

  // Whether there are chapters, and a stage in each.
  bool CanBePlayed() const;

  std::vector<StageConfigDTO> stages;
  std::vector<ChapterConfigDTO> chapters;
  std::vector<TilePoolsConfigDTO> tilePools;
};

}  // namespace vantor
