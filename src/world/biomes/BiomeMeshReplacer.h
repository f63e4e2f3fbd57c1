#pragma once

#include "configuration/types/EBiome.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

namespace vantor {

class BiomeService;

struct BiomeMeshContainer {
  static void Describe(engine::TypeBuilder& type);

  EBiome biome = EBiome::DESERT;
  engine::Ref<engine::MeshRenderer> mesh;  // a template's
};

// Tells which mesh the biome's track is made of.
class BiomeMeshReplacer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Takes the current biome.
  void Init();
  void ReplaceBiome(EBiome biome);
  // None where the biome has none.
  engine::Ref<engine::MeshRenderer> GetBiomeMesh() const { return GetBiomeMesh(_currentBiome); }
  engine::Ref<engine::MeshRenderer> GetBiomeMesh(EBiome biome) const;

  engine::Event<void()> OnBiomeChanged;

 private:
  std::vector<BiomeMeshContainer> _biomeMeshContainers;
  EBiome _currentBiome = EBiome::DESERT;
  CachedService<BiomeService> _biomeService;
};

}  // namespace vantor
