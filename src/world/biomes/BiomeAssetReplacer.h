#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"
#include "world/biomes/BiomeAssets.h"

namespace vantor {

class BiomeService;

// A place for scenery: its object's children give way to one of the current biome's templates.
class BiomeAssetReplacer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

  // Dresses the place anew. What earlier calls are still loading isn't placed any more.
  engine::Task<> Init();
  // Loads all that Init may choose from now on. It may be asked of a template.
  engine::Task<> Preload() const;
  void DestroyBiomeAsset();
  // Ends when the template stands; without one for the biome the place stays empty.
  engine::Task<> ReplaceBiomeAssetAsync(EBiome biome);

 protected:
  // Whether all children of the object are what it placed.
  virtual bool ControlsChildren() const { return true; }
  virtual void Place(engine::SceneObject& prefab);

 private:
  std::vector<BiomeAssetContainer> _biomeAssetContainers;
  bool _initOnStart = false;
  CachedService<BiomeService> _biomeService;
  int _dressing = 0;  // counts them, to know which loads are outdated
};

// Sets what is copied along the spline of the same object.
class BiomeSplineAssetReplacer : public BiomeAssetReplacer {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  bool ControlsChildren() const override { return false; }
  void Place(engine::SceneObject& prefab) override;
};

}  // namespace vantor
