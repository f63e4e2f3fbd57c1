/*
 * Remembers a biome and finds the mesh that belongs to it. A change is announced by an event
 * without arguments, and listeners then ask for the mesh.
 */
#include "world/biomes/BiomeMeshReplacer.h"

#include <algorithm>

#include "engine/picture/MeshRenderer.h"
#include "engine/types/Describe.h"
#include "world/biomes/BiomeService.h"

namespace vantor {

void BiomeMeshContainer::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeMeshContainer>().Field("biome", &BiomeMeshContainer::biome).Field("mesh", &BiomeMeshContainer::mesh);
}

void BiomeMeshReplacer::Describe(engine::TypeBuilder& type) {
  type.Class<BiomeMeshReplacer>().Base<engine::Component>().Field("_biomeMeshContainers",
                                                                  &BiomeMeshReplacer::_biomeMeshContainers);
}

void BiomeMeshReplacer::Init() {
  const EBiome biome = BiomeService::GetCurrentBiomeEditorSafe(_biomeService);
  // The field starts as DESERT, so a first Init in DESERT raises no event.
  if (biome != _currentBiome) ReplaceBiome(biome);
}

void BiomeMeshReplacer::ReplaceBiome(EBiome biome) {
  // Stored before the event, so that listeners asking for the mesh get the new one.
  _currentBiome = biome;
  OnBiomeChanged.Raise();
}

engine::Ref<engine::MeshRenderer> BiomeMeshReplacer::GetBiomeMesh(EBiome biome) const {
  // The first entry counts here, whereas BiomeAssets takes the last.
  const auto container = std::ranges::find(_biomeMeshContainers, biome, &BiomeMeshContainer::biome);
  return container == _biomeMeshContainers.end() ? nullptr : container->mesh;
}

}  // namespace vantor
