/*
 * Makes the biome and weather types known to the type registry, so that content can name them, and
 * adds a content check for the track meshes.
 */
#include "core/values/EnumUtils.h"
#include "engine/content/ContentChecks.h"
#include "engine/picture/MeshRenderer.h"
#include "world/biomes/BiomeAssetReplacer.h"
#include "world/biomes/BiomeDebugConfigSO.h"
#include "world/biomes/BiomeEntityContainer.h"
#include "world/biomes/BiomeMeshReplacer.h"
#include "world/biomes/BiomeService.h"
#include "world/biomes/BiomeSpriteReplacer.h"
#include "world/biomes/LevelWeatherManager.h"

namespace vantor {

void RegisterWorldBiomesTypes() {
  engine::TypeRegistry::Current()
      .Add<BiomeService, BiomeDebugConfigSO, BiomeEntityContainer, BiomeAssetReplacer, BiomeSplineAssetReplacer,
           BiomeSpriteReplacer, BiomeMeshReplacer, LevelWeatherConfigSO, LevelWeatherManager, WeatherSpell,
           LevelWeatherTester>();
  using Tell = engine::ContentChecks::Tell;
  // The check asks for every value of EBiome and doesn't stop at the first gap: a replacer that
  // lacks two meshes gets two messages, each with its biome.
  engine::ContentChecks::Current().Add<BiomeMeshReplacer>([](const BiomeMeshReplacer& replacer, const Tell& tell) {
    for (const EBiome biome : GetValues<EBiome>()) {
      if (!replacer.GetBiomeMesh(biome)) tell("There is no mesh for " + engine::EnumText(biome) + ".");
    }
  });
}

}  // namespace vantor
