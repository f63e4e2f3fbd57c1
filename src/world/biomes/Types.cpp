#include "world/biomes/Types.h"

#include "engine/types/Type.h"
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
           BiomeSpriteReplacer, BiomeMeshReplacer, LevelWeatherConfigSO, LevelWeatherManager, LevelWeatherTester>();
}

}  // namespace vantor
