#include "world/biomes/Types.h"

#include "engine/types/Type.h"
#include "world/biomes/BiomeAssetReplacer.h"
#include "world/biomes/BiomeDebugConfigSO.h"
#include "world/biomes/BiomeEntityContainer.h"
#include "world/biomes/BiomeService.h"

namespace vantor {

void RegisterWorldBiomesTypes() {
  engine::TypeRegistry::Current()
      .Add<BiomeService, BiomeDebugConfigSO, BiomeEntityContainer, BiomeAssetReplacer, BiomeSplineAssetReplacer>();
}

}  // namespace vantor
