#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"
#include "world/biomes/BiomeAssets.h"

namespace engine {
class Image;
}

namespace vantor {

class BiomeService;

// Gives an image of the interface one of the current biome's sprites, anew each time that it is switched on.
class BiomeSpriteReplacer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  engine::Task<> LoadSprite(engine::AssetReference reference);

  engine::Ref<engine::Image> _targetImage;
  std::vector<BiomeAssetContainer> _biomeAssetContainers;
  CachedService<BiomeService> _biomeService;
};

}  // namespace vantor
