#pragma once

#include <optional>

#include "configuration/types/EBiome.h"
#include "engine/content/DataAsset.h"

namespace vantor {

// Lets developers see every stage in a biome of their choice.
class BiomeDebugConfigSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the content has none.
  static const engine::Ref<BiomeDebugConfigSO>& Instance();

  std::optional<EBiome> CustomBiome() const;
  // Dresses the loaded scenes anew when that changes the current biome. None goes back to the stage's own.
  void SetCustomBiome(std::optional<EBiome> biome);

 private:
  bool _useCustomBiome = false;
  EBiome _customBiome = EBiome::DESERT;
};

}  // namespace vantor
