/*
 * Picks a sprite for the current biome whenever the component is enabled, loads it and gives it to
 * the target image. Nobody waits for the load, so the image shows its earlier sprite until then.
 */
#include "world/biomes/BiomeSpriteReplacer.h"

#include "core/log/ZelLog.h"
#include "engine/content/AssetLoader.h"
#include "engine/interface/Image.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"
#include "world/biomes/BiomeService.h"

namespace vantor {

void BiomeSpriteReplacer::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeSpriteReplacer>()
      .Base<engine::Component>()
      .Field("_targetImage", &BiomeSpriteReplacer::_targetImage)
      .Field("_biomeAssetContainers", &BiomeSpriteReplacer::_biomeAssetContainers);
}

void BiomeSpriteReplacer::OnEnable() {
  auto picked = PickBiomeAsset(_biomeAssetContainers, BiomeService::GetCurrentBiomeEditorSafe(_biomeService));
  // With nothing to show in the biome, the image keeps its sprite.
  if (!picked.IsEmpty()) LoadSprite(std::move(picked)).Forget();
}

engine::Task<> BiomeSpriteReplacer::LoadSprite(engine::AssetReference reference) {
  const auto sprite = engine::As<engine::Sprite>(co_await engine::AssetLoader::Current().Load(reference)->Done());
  // An asset of another class than Sprite ends here too.
  if (!sprite) {
    ZelLog::Error("Failed to load sprite from " + reference.AssetGuid());
  } else if (_targetImage) {
    _targetImage->SetSprite(sprite);
  }
}

}  // namespace vantor
